// When a recurring meeting takes place.

const day = 86400000;
const weekdays = ['SUNDAY', 'MONDAY', 'TUESDAY', 'WEDNESDAY', 'THURSDAY', 'FRIDAY', 'SATURDAY'];
const listed = days => (Array.isArray(days) ? days : String(days ?? '').split(',')).filter(Boolean);

// How far the host's clocks are from Greenwich at a time. The zone's name may be older than the
// distance, which counts then.
function hostClock({ hostTimeZone, hostTzOffsetMinutes = 0, scheduledStartTime }) {
  const planned = hostTzOffsetMinutes * 60000;
  if (!hostTimeZone) return () => planned;
  const format = new Intl.DateTimeFormat('sv-SE', {
    timeZone: hostTimeZone, dateStyle: 'short', timeStyle: 'medium',
  });
  const named = time => Date.parse(`${format.format(time)}Z`) - Math.floor(time / 1000) * 1000;
  return named(Date.parse(scheduledStartTime)) === planned ? named : () => planned;
}

// What a monthly series keeps of the day on which it begins.
export function monthlyPattern(rule) {
  const start = Date.parse(rule.scheduledStartTime);
  const day = new Date(start + hostClock(rule)(start));
  const nth = Math.ceil(day.getUTCDate() / 7);
  return {
    recurrenceDayOfMonth: day.getUTCDate(), recurrenceNth: nth > 4 ? -1 : nth,
    recurrenceNthWeekday: weekdays[day.getUTCDay()],
  };
}

// The start times in milliseconds, at the same hour of the host's clocks, at most `limit` of them.
export function* occurrences(rule, limit = 400) {
  const shift = hostClock(rule);
  const first = Date.parse(rule.scheduledStartTime);
  const start = first + shift(first);
  const last = rule.recurrenceEndDate
    ? Date.parse(`${rule.recurrenceEndDate}T23:59:59Z`)
    : Infinity;
  const count = Math.min(rule.recurrenceOccurrences || limit, limit);
  let found = 0;
  for (const time of candidates(rule, start)) {
    if (time > last || found >= count) return;
    if (time < start) continue;
    found++;
    yield time - shift(time - shift(first));
  }
}

function* candidates(rule, start) {
  const every = Math.max(1, rule.recurrenceInterval ?? 1);
  if (rule.recurrenceUnit === 'MONTH') {
    for (let i = 0; i < 1200; i += every) {
      const time = inMonth(rule, start, i);
      if (time !== null) yield time;
    }
    return;
  }
  const days = rule.recurrenceUnit === 'WEEK' ? listed(rule.recurrenceDaysOfWeek) : [];
  if (!days.length) {
    const step = every * (rule.recurrenceUnit === 'WEEK' ? 7 : 1) * day;
    for (let i = 0; i < 10000; i++) yield start + i * step;
    return;
  }
  const monday = (new Date(start).getUTCDay() + 6) % 7;
  for (let i = 0; i < 10000; i++) {
    const time = start + i * day;
    if (
      Math.floor((i + monday) / 7) % every === 0 &&
      days.includes(weekdays[new Date(time).getUTCDay()])
    )
      yield time;
  }
}

function inMonth(rule, start, months) {
  const from = new Date(start);
  const first = new Date(Date.UTC(from.getUTCFullYear(), from.getUTCMonth() + months, 1));
  const length = new Date(
    Date.UTC(first.getUTCFullYear(), first.getUTCMonth() + 1, 0),
  ).getUTCDate();
  let date = rule.recurrenceDayOfMonth ?? from.getUTCDate();
  if (rule.recurrenceMonthlyMode === 'NTH_WEEKDAY') {
    const wanted = weekdays.indexOf(rule.recurrenceNthWeekday);
    const earliest = 1 + ((wanted - first.getUTCDay() + 7) % 7);
    date = earliest + 7 * ((rule.recurrenceNth ?? 1) - 1);
    if (rule.recurrenceNth < 0 || rule.recurrenceNth > 4)
      date = earliest + 7 * Math.floor((length - earliest) / 7);
  }
  return date > length ? null : first.getTime() + (date - 1) * day + (start % day);
}

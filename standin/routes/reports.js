// Reports of held meetings, as pages and as comma-separated texts.
import { Content, refuse } from '../http.js';
import { lean } from '../lean.js';
import { fullName, isAdmin } from '../people.js';
import { needMeeting } from '../meetings.js';

const largestPage = 50;

const minutes = (from, to) => Math.floor((to - from) / 60000);

function rows({ app, user, query }) {
  const found = [...app.world.meetings.values()].flatMap(meeting =>
    meeting.sessions
      .filter(session => session.endedAt && (isAdmin(user) || meeting.host === user))
      .filter(
        session =>
          (!query.from || session.startedAt.slice(0, 10) >= query.from) &&
          (!query.to || session.startedAt.slice(0, 10) <= query.to),
      )
      .filter(() => !query.meetingId || meeting.uuid === query.meetingId.replace(/\s/g, ''))
      .map(session => ({ meeting, session })),
  );
  found.sort((a, b) => b.session.startedAt.localeCompare(a.session.startedAt));
  return found.map(({ meeting, session }, i) => {
    const start = Date.parse(session.startedAt);
    const end = Date.parse(session.endedAt);
    return {
      serial: i + 1,
      sessionId: session.id,
      meetingUuid: meeting.uuid,
      topic: meeting.info.title,
      hostName: fullName(meeting.host),
      hostEmail: meeting.host.email,
      startTime: session.startedAt,
      endTime: session.endedAt,
      participants: session.attendees.length,
      durationMinutes: minutes(start, end),
      totalParticipantMinutes: session.attendees.reduce(
        (sum, one) => sum + minutes(one.joinedAt, one.leftAt ?? end),
        0,
      ),
    };
  });
}

function participants({ app, params, query }) {
  const sessions = needMeeting(app, params.id).sessions.filter(
    one => !query.sessionId || one.id === Number(query.sessionId),
  );
  const visits = sessions.flatMap(session =>
    session.attendees.map(one => {
      const end = one.leftAt ?? (session.endedAt ? Date.parse(session.endedAt) : Date.now());
      const user = one.chatId?.startsWith('u:') && app.world.users.get(Number(one.chatId.slice(2)));
      return {
        key: one.chatId, name: one.name, email: user ? user.email : null,
        joinTime: new Date(one.joinedAt).toISOString(), leaveTime: new Date(end).toISOString(),
        durationMinutes: minutes(one.joinedAt, end), guest: !user, inWaitingRoom: false,
        sessions: 1,
      };
    }),
  );
  const people = query.unique === 'true' ? merge(visits) : visits;
  return people.map(({ key, ...row }, i) => ({ serial: i + 1, ...row }));
}

function merge(visits) {
  const people = new Map();
  for (const visit of visits) {
    const known = people.get(visit.key);
    if (!known) people.set(visit.key, { ...visit });
    else
      Object.assign(known, {
        sessions: known.sessions + 1,
        durationMinutes: known.durationMinutes + visit.durationMinutes,
        joinTime: known.joinTime < visit.joinTime ? known.joinTime : visit.joinTime,
        leaveTime: known.leaveTime > visit.leaveTime ? known.leaveTime : visit.leaveTime,
      });
  }
  return [...people.values()];
}

// Times stand as clocks show them in the reader's zone.
function clockOf(zone) {
  let format;
  try {
    format = new Intl.DateTimeFormat('sv-SE', {
      timeZone: zone, dateStyle: 'short', timeStyle: 'medium',
    });
  } catch {
    throw refuse(400, 'Not a time zone');
  }
  return time => format.format(Date.parse(time));
}

function csv(table, { tz }) {
  if (!tz) throw refuse(400, 'The time zone is missing');
  const clock = clockOf(tz);
  const cell = value => (/[",\n]/.test(value) ? `"${value.replaceAll('"', '""')}"` : value);
  const lines = table.map(row =>
    Object.entries(row)
      .map(([name, value]) => cell(/Time$/.test(name) ? clock(value) : String(value ?? '')))
      .join(','),
  );
  return new Content(
    [Object.keys(table[0] ?? {}).join(','), ...lines].join('\r\n'),
    'text/csv; charset=utf-8',
  );
}

export default [
  [
    'GET',
    '/reports/meetings',
    'user',
    c => {
      const all = rows(c);
      const page = Number(c.query.page) || 0;
      const size = Math.min(Number(c.query.size) || 10, largestPage);
      return lean({
        rows: all.slice(page * size, (page + 1) * size).map(lean), page, size,
        totalElements: all.length, totalPages: Math.ceil(all.length / size),
      });
    },
  ],
  ['GET', '/reports/meetings/export', 'user', c => csv(rows(c), c.query)],
  ['GET', '/reports/meetings/{id}/participants', 'user', c => ({ rows: participants(c).map(lean) })],
  ['GET', '/reports/meetings/{id}/participants/export', 'user', c => csv(participants(c), c.query)],
];

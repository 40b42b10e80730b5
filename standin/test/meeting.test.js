import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { open } from '../client.js';
import { occurrences } from '../schedule.js';

let s;
let demo;
let ines;
before(async () => {
  s = await open();
  [demo, ines] = [(await s.session('demo')).accessToken, (await s.session('ines')).accessToken];
});
after(() => s.close());

const as = token => (method, path, body) => s.api(method, path, { token, body });
const guestBody = {
  guestParticipantId: 'one', participantName: 'Gil', deviceId: 'd1', takeover: false,
};

// Who one is in the media room, as its token says.
const claimsOf = ({ accessToken }) =>
  JSON.parse(Buffer.from(accessToken.split('.')[1], 'base64url'));

async function create(fields = {}) {
  const { body } = await as(demo)('POST', '/meetings', {
    title: 'Test', scheduledStartTime: '2030-03-01T09:30:00',
    scheduledEndTime: '2030-03-01T10:00:00', ...fields,
  });
  return body.meeting.meetingUuid;
}

test('a meeting is made, changed, started, joined and ended', async () => {
  const id = await create({ description: 'First' });
  const { meeting } = (await as(demo)('PUT', `/meetings/${id}`, { title: 'Renamed' })).body;
  assert.deepEqual(
    [meeting.title, meeting.description, meeting.scheduledStartTime],
    ['Renamed', 'First', '2030-03-01T09:30:00.000'],
  );
  assert.equal((await as(ines)('PUT', `/meetings/${id}`, { title: 'Mine' })).status, 403);
  assert.equal((await as(ines)('GET', `/meetings/${id}`)).status, 403);

  const token = () =>
    as(demo)('POST', `/meetings/${id}/livekit/token`, { deviceId: 'd1', takeover: false });
  assert.match((await token()).body.message, /^Meeting is not currently active/);
  assert.equal(
    (await as(demo)('POST', `/meetings/${id}/start`)).body.meeting.meetingStatus,
    'STARTED',
  );
  const { data } = (await token()).body;
  assert.equal(data.host, true);
  assert.equal(claimsOf(data).video.room, id);
  assert.deepEqual(
    (await as(demo)('GET', `/meetings/${id}/livekit/participants`)).body.roster.map(
      one => one.name,
    ),
    ['Mara Lindqvist'],
  );

  await s.api('POST', `/meetings/${id}/livekit/token`, { body: guestBody });
  assert.equal((await as(demo)('POST', `/meetings/${id}/end`)).body.meeting.meetingStatus, 'ENDED');
  const report = `/reports/meetings/${id}/participants/export?tz=UTC`;
  const rows = (await as(demo)('GET', report)).text.split('\r\n').map(row => row.split(','));
  assert.deepEqual(rows.map(row => row.length), Array(3).fill(rows[0].length), 'also for a guest');
  const { sessions } = (await as(demo)('GET', `/meetings/${id}/sessions`)).body;
  assert.deepEqual(sessions.map(one => one.attendeeCount), [2]);
  const previous = (await as(demo)('GET', '/meetings/previous-sessions?limit=1')).body.meetings;
  assert.deepEqual(previous.map(one => one.sessionId), [sessions[0].id]);
});

test('a running meeting tells when it began, each time anew', async () => {
  const id = await create();
  const begun = async step => {
    if (step) await as(demo)('POST', `/meetings/${id}/${step}`);
    return (await s.api('GET', `/meetings/public/${id}`)).body.meeting.actualStartTime;
  };
  assert.equal(await begun(), undefined);
  const first = await begun('start');
  const { sessions } = (await as(demo)('GET', `/meetings/${id}/sessions`)).body;
  assert.equal(first, sessions[0].startedAt);
  assert.equal(await begun('end'), undefined);
  assert.ok((await begun('start')) > first);
});

test('times have one form, and what is private stays so', async () => {
  const time = { scheduledStartTime: '2030-03-01T09:30:00.000Z' };
  assert.equal((await as(demo)('POST', '/meetings', { title: 'Test', ...time })).status, 400);
  const id = await create();
  assert.equal((await as(ines)('GET', `/meetings/${id}/participants`)).status, 403);
  assert.equal((await as(demo)('GET', `/meetings/${id}/livekit/participants`)).status, 409);
  assert.equal((await as(demo)('GET', '/reports/meetings/export')).status, 400);

  const [{ startTime }] = (await as(demo)('GET', '/reports/meetings')).body.rows;
  const inTokyo = new Date(Date.parse(`${startTime}Z`) + 9 * 3600000).toISOString();
  const { text } = await as(demo)('GET', '/reports/meetings/export?tz=Asia/Tokyo');
  assert.ok(text.split('\r\n')[1].includes(inTokyo.slice(0, 19).replace('T', ' ')), text);
});

// Each case changes a running meeting and names what a guest is then told.
const refusals = [
  ['a waiting room', { waitingRoomEnabled: true }, {}, 403, { waitingRoom: true }],
  ['a passcode', { meetingPassword: '123' }, {}, 403, { message: 'Incorrect meeting password' }],
  [
    'signed-in people only', { authenticatedOnly: true }, {}, 403,
    { message: 'authentication_required' },
  ],
  [
    'an expired link', { expiresAt: '2020-01-01T00:00:00Z' }, {}, 409,
    { message: 'meeting_link_expired' },
  ],
  ['an ended meeting', { running: false }, {}, 409, { message: 'meeting_ended_by_host' }],
  [
    'a full meeting', { maxParticipants: 0 }, {}, 402,
    { metricKey: 'meeting.participants.max', limit: 0, requested: 1 },
  ],
  [
    'a room outside its schedule',
    { running: false, meetingStatus: 'SCHEDULED', isRecurringRoom: true, recurrenceUnit: 'DAY' },
    {}, 409, { message: 'not_in_schedule', nextOccurrence: '2030-03-01T09:30:00.000Z' },
  ],
];
for (const [name, change, more, status, expected] of refusals) {
  test(`a guest is refused by ${name}`, async () => {
    const id = await create();
    await as(demo)('POST', `/meetings/${id}/start`);
    await s.test('POST', `/meetings/${id}`, { body: change });
    const reply = await s.api('POST', `/meetings/${id}/livekit/token`, {
      body: { ...guestBody, ...more },
    });
    assert.equal(reply.status, status);
    for (const key of Object.keys(expected)) assert.equal(reply.body[key], expected[key], key);
  });
}

test('wrong passcodes lock out, another device needs a take-over, removed people stay out', async () => {
  const id = await create({ meetingPassword: '123' });
  await as(demo)('POST', `/meetings/${id}/start`);
  const join = more =>
    s.api('POST', `/meetings/${id}/livekit/token`, {
      body: { ...guestBody, meetingPassword: '123', ...more },
    });
  assert.equal((await join()).status, 200);
  const second = await join({ deviceId: 'd2' });
  assert.deepEqual([second.status, second.body.message], [409, 'already_joined']);
  const { data } = (await join({ deviceId: 'd2', takeover: true })).body;

  const headers = { 'x-chat-token': data.chatToken };
  assert.equal(
    (await s.api('POST', `/meetings/${id}/livekit/participants/mute-all`, { headers })).status,
    403,
  );
  assert.equal(
    (await as(demo)('DELETE', `/meetings/${id}/livekit/participants/${claimsOf(data).sub}`)).status,
    200,
  );
  assert.equal((await join({ deviceId: 'd2' })).body.message, 'removed_from_meeting_by_host');

  const other = { guestParticipantId: 'two', meetingPassword: 'wrong' };
  for (let i = 0; i < 5; i++) assert.equal((await join(other)).status, 403);
  assert.equal((await join(other)).status, 429);
});

test('an admitted guest leaves the waiting room', async () => {
  const id = await create({ waitingRoomEnabled: true });
  await as(demo)('POST', `/meetings/${id}/start`);
  const ready = async () =>
    (await s.api('GET', `/meetings/${id}/livekit/join-readiness?guestParticipantId=one`)).body
      .readiness;
  await s.api('POST', `/meetings/${id}/waiting-room/request`, { body: guestBody });
  assert.equal(await ready(), 'WAITING');
  const [{ participantKey }] = (await as(demo)('GET', `/meetings/${id}/waiting-room`)).body
    .waitingParticipants;
  await as(demo)('POST', `/meetings/${id}/waiting-room/admit`, { participantKey });
  assert.equal(await ready(), 'READY');
  assert.equal(
    (await s.api('POST', `/meetings/${id}/livekit/token`, { body: guestBody })).status,
    200,
  );
  await s.api('POST', `/meetings/${id}/waiting-room/leave`, { body: guestBody });
  assert.equal(await ready(), 'WAITING');
});

test('who has entered is not waiting, and who has left does not record', async () => {
  const id = await create({ waitingRoomEnabled: true });
  await as(demo)('POST', `/meetings/${id}/start`);
  const enter = async () => (await as(ines)('POST', `/meetings/${id}/livekit/token`, {})).body.data;
  await as(ines)('POST', `/meetings/${id}/waiting-room/request`, {});
  const waiting = async () =>
    (await as(demo)('GET', `/meetings/${id}/waiting-room`)).body.waitingParticipants.length;
  assert.equal(await waiting(), 1);
  await s.test('POST', `/meetings/${id}`, { body: { waitingRoomEnabled: false } });
  const { sub: participantId } = claimsOf(await enter());
  const canonicalId = `u:${participantId.split('-')[0]}`;
  assert.equal(await waiting(), 0);

  const local = (path, body) => as(ines)('POST', `/meetings/${id}/local-recording/${path}`, body);
  const allow = path =>
    as(demo)('POST', `/meetings/${id}/local-recording/permissions${path}`, {
      canonicalId, targetCanonicalId: canonicalId,
    });
  const recorders = async () =>
    (await as(demo)('GET', `/meetings/${id}/local-recording`)).body.recording.length;
  const me = { livekitIdentity: participantId };
  assert.equal((await local('start', me)).status, 403);
  await allow('');
  assert.equal((await local('start', me)).status, 200);
  await allow('/revoke');
  assert.equal((await local('stop', me)).status, 200);
  assert.equal((await local('start', me)).status, 403);

  await allow('');
  await local('start', me);
  assert.equal(await recorders(), 1);
  await as(demo)('DELETE', `/meetings/${id}/livekit/participants/${participantId}`);
  assert.equal(await recorders(), 0);
});

test('a session leaves its chat to the next one, but nobody who waits', async () => {
  const id = (await as(demo)('POST', '/meetings/personal/start')).body.meeting.meetingUuid;
  await s.test('POST', `/meetings/${id}`, { body: { waitingRoomEnabled: true } });
  const read = async () =>
    (await as(demo)('GET', `/meetings/${id}/chat`)).body.messages.map(one => one.content);
  const waiting = async () =>
    (await as(demo)('GET', `/meetings/${id}/waiting-room`)).body.waitingParticipants.length;
  await s.test('POST', `/meetings/${id}/chat`, { body: { content: 'Of the first' } });
  await s.api('POST', `/meetings/${id}/waiting-room/request`, { body: guestBody });
  assert.equal(await waiting(), 1);
  for (const running of [false, true]) await s.test('POST', `/meetings/${id}`, { body: { running } });
  assert.equal(await waiting(), 0);
  assert.ok((await read()).includes('Of the first'));
});

test('a change can be read a moment after it is told', async () => {
  const id = await create();
  await as(demo)('POST', `/meetings/${id}/start`);
  const waiting = async () =>
    (await as(demo)('GET', `/meetings/${id}/waiting-room`)).body.waitingParticipants.length;
  await s.test('POST', '/copy', { body: { lateMs: 300 } });
  assert.equal(await waiting(), 0);
  await s.api('POST', `/meetings/${id}/waiting-room/request`, { body: guestBody });
  assert.equal(await waiting(), 0);
  while (!(await waiting())) continue;
  await s.test('POST', '/copy', { body: { lateMs: 0 } });
});

test('recurrences follow the calendar', () => {
  const days = (rule, start = '2025-01-31T09:00:00Z') =>
    [
      ...occurrences({
        scheduledStartTime: start, recurrenceInterval: 1, recurrenceOccurrences: 3, ...rule,
      }),
    ].map(time => new Date(time).toISOString().slice(5, 10));
  assert.deepEqual(days({ recurrenceUnit: 'DAY', recurrenceInterval: 2 }), [
    '01-31', '02-02', '02-04',
  ]);
  assert.deepEqual(
    days({ recurrenceUnit: 'WEEK', recurrenceInterval: 2, recurrenceDaysOfWeek: 'MONDAY,FRIDAY' }),
    ['01-31', '02-10', '02-14'],
  );
  assert.deepEqual(days({ recurrenceUnit: 'MONTH' }), ['01-31', '03-31', '05-31']);
  assert.deepEqual(
    days({
      recurrenceUnit: 'MONTH', recurrenceMonthlyMode: 'NTH_WEEKDAY', recurrenceNth: 5,
      recurrenceNthWeekday: 'FRIDAY',
    }),
    ['01-31', '02-28', '03-28'],
  );
  assert.deepEqual(days({ recurrenceUnit: 'DAY', recurrenceEndDate: '2025-02-01' }), [
    '01-31', '02-01',
  ]);
});

test('a monthly series that is moved takes place on its new day', async () => {
  const patterns = [
    { recurrenceMonthlyMode: 'DAY_OF_MONTH', recurrenceDayOfMonth: 1 },
    { recurrenceMonthlyMode: 'NTH_WEEKDAY', recurrenceNth: 1, recurrenceNthWeekday: 'FRIDAY' },
  ];
  for (const pattern of patterns) {
    const id = await create({ recurringRoom: true, recurrenceUnit: 'MONTH', ...pattern });
    for (const time of ['2030-03-12T10', '2030-03-12T09', '2030-03-29T09']) {
      const { meeting } = (
        await as(demo)('PUT', `/meetings/${id}`, {
          scheduledStartTime: `${time}:00:00`, scheduledEndTime: `${time}:30:00`,
        })
      ).body;
      assert.ok(meeting.nextOccurrence.startsWith(time), meeting.nextOccurrence);
    }
  }
});

test('a series stays at the hour of its host', () => {
  const hours = zone =>
    [
      ...occurrences({
        scheduledStartTime: '2025-03-28T08:00:00Z', hostTzOffsetMinutes: 60, hostTimeZone: zone,
        recurrenceUnit: 'DAY', recurrenceInterval: 3, recurrenceOccurrences: 2,
      }),
    ].map(time => new Date(time).toISOString().slice(5, 13));
  assert.deepEqual(hours('Europe/Berlin'), ['03-28T08', '03-31T07']);
  assert.deepEqual(hours('Asia/Tokyo'), ['03-28T08', '03-31T08'], 'the name is older');
});

test('an uploaded file comes back, also in pieces', async () => {
  const boundary = 'boundary_.oOo._a+b/c==';
  const form = `--${boundary}\r\nContent-Type: image/png\r\nContent-Disposition: form-data; name="file"; filename="a b.png"\r\n\r\n12345\r\n6789\r\n--${boundary}--\r\n`;
  const reply = await fetch(`${s.addresses.api}/users/profile/avatar`, {
    method: 'POST',
    body: form,
    headers: {
      authorization: `Bearer ${demo}`,
      'content-type': `multipart/form-data; boundary="${boundary}"`,
    },
  });
  const { profilePictureUrl } = (await reply.json()).user;
  assert.equal(await (await fetch(profilePictureUrl)).text(), '12345\r\n6789');
  assert.equal(
    await (await fetch(profilePictureUrl, { headers: { range: 'bytes=1-3' } })).text(),
    '234',
  );
});

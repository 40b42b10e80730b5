// The small world that the service starts with. Ids are the same at every start; times are relative to now.
import { readFileSync } from 'node:fs';
import { drawnBoard } from './board.js';
import { addMeeting, addMessage, addSession, enter, iso, startMeeting } from './meetings.js';
import { addUser, chatIdOf, findUser, fullName } from './people.js';

const minute = 60000;
const hour = 60 * minute;
const day = 24 * hour;
const password = 'palvora1';

const people = [
  ['demo', 'Mara', 'Lindqvist', 'USER'],
  ['admin', 'Tomas', 'Okoro', 'OWNER'],
  ['ines', 'Ines', 'Carvalho'],
  ['farid', 'Farid', 'Haddad'],
  ['yuki', 'Yuki', 'Tanabe'],
  ['noor', 'Noor'],
  ['piet'],
];

export function emptyWorld() {
  // As large as where ids are made from the time, and still exact here.
  let id = 2 ** 52;
  return {
    nextId: () => ++id,
    users: new Map(),
    meetings: new Map(),
    rings: new Map(),
    files: new Map(),
    tickets: new Map(),
    googleCodes: new Map(),
    mails: [],
    invitations: [],
    ssoClients: [],
    audit: [],
    settings: {
      organisationName: 'Palvora Demo', supportEmail: 'help@example.com',
      smtpHost: 'mail.example.com', smtpPassword: 'palvora1',
    },
    appUpdates: Object.fromEntries(
      ['android', 'ios', 'macos', 'linux', 'windows'].map(platform => [
        platform, { latestVersion: '', minSupportedVersion: '', downloadUrl: '' },
      ]),
    ),
    billing: {
      packageCode: 'team',
      seats: 10,
      cycle: 'MONTHLY',
      periodEndsAt: iso(Date.now() + 20 * day),
      cancelAtPeriodEnd: false,
      profile: {
        name: 'Palvora Demo', email: 'billing@example.com', phone: '',
        addressLine: '1 Harbour Lane', city: 'Dhaka', postcode: '1207', country: 'Bangladesh',
      },
      orders: new Map(),
      invoices: [],
    },
  };
}

export function addPersonalMeeting(app, user) {
  return addMeeting(app, user, {
    meetingUuid: user.personalMeetingId, title: `${fullName(user) || user.username}'s room`, isPersonal: true,
    noFixedTime: true,
  });
}

export function fillWorld(app) {
  app.world.files.set('sample.mp4', {
    name: 'recording.mp4', type: 'video/mp4',
    bytes: readFileSync(new URL('files/sample.mp4', import.meta.url)),
  });
  app.world.files.set('film.webm', {
    name: 'film.webm', type: 'video/webm',
    bytes: readFileSync(new URL('files/film.webm', import.meta.url)),
  });
  for (const [username, firstName, lastName, role = 'USER'] of people) {
    addPersonalMeeting(
      app,
      addUser(app, {
        email: `${username}@example.com`, username, firstName, lastName, role, password,
      }),
    );
  }
  const [demo, admin, ines, farid, yuki, noor] = people.map(([name]) => findUser(app, name));
  demo.contacts = [ines, farid, yuki, noor].map(user => ({
    id: app.world.nextId(), contactName: fullName(user), contactEmail: user.email,
    contactUserId: user.id, createdAt: user.createdAt,
  }));
  demo.contacts.push({
    id: app.world.nextId(), contactName: 'Lena Fischer', contactEmail: 'lena@partner.example',
    createdAt: demo.createdAt,
  });
  addUpcoming(app, demo, admin);
  addRunning(app, demo, admin, [ines, farid, yuki]);
  addPast(app, demo, [ines, farid, noor]);
  addPortal(app, ines);
}

// A portal whose users come by single sign-on.
function addPortal(app, user) {
  app.world.ssoClients.push({
    id: app.world.nextId(), clientKey: 'portal', clientName: 'Staff portal', allowedIps: '',
    active: true, secretSource: 'ENVIRONMENT', createdAt: iso(Date.now() - 30 * day),
  });
  app.world.audit.push({
    id: app.world.nextId(), event: 'TICKET_CONSUMED', email: user.email, ip: '192.0.2.17',
    result: 'SUCCESS', detail: 'Staff portal', createdAt: iso(Date.now() - 3 * hour),
  });
}

// A whole hour from now on, so that the lists look like somebody's calendar.
function at(hours, length = 30) {
  const start = Math.ceil(Date.now() / hour) * hour + hours * hour;
  return { scheduledStartTime: iso(start), scheduledEndTime: iso(start + length * minute) };
}

const mails = (...names) => names.map(name => `${name}@example.com`);

function addUpcoming(app, demo, admin) {
  addMeeting(
    app,
    demo,
    {
      title: 'Design review', description: 'The new joining flow, with prototypes.',
      meetingPassword: '482913', ...at(1, 45),
    },
    { invitees: [...mails('ines', 'yuki'), 'lena@partner.example'] },
  );
  addMeeting(
    app,
    admin,
    { title: 'Quarterly planning', waitingRoomEnabled: true, ...at(26, 90) },
    { invitees: mails('demo', 'ines', 'farid', 'noor') },
  );
  addMeeting(
    app,
    demo,
    {
      title: 'Weekly catch-up', isRecurringRoom: true, seriesPublicId: '7311400025',
      recurrenceUnit: 'WEEK', recurrenceInterval: 1, ...at(-5 * 24 + 3),
    },
    { invitees: mails('farid', 'yuki') },
  );
  for (let week = 0; week < 4; week++) {
    addMeeting(
      app,
      demo,
      {
        title: 'Customer interviews', recurrenceGroupId: '6f1d2c1e-interviews',
        recurrenceUnit: 'WEEK', recurrenceInterval: 1, recurrenceOccurrences: 4,
        dialInEnabled: true, ...at(50 + week * 7 * 24, 60),
      },
      { invitees: mails('noor') },
    );
  }
}

// So many more of a user's, one a day.
export function addMany(app, user, count) {
  for (let number = 1; number <= count; number++)
    addMeeting(app, user, { title: `Meeting ${number}`, ...at(number * 24) });
}

function join(app, meeting, user) {
  enter(app, meeting, {
    identity: `${user.id}-${meeting.uuid}`, name: fullName(user), chatId: chatIdOf(user),
    pretended: true,
  });
}

const says = (app, meeting, user, content, sentAt, sessionId) =>
  addMessage(app, meeting, {
    senderChatId: chatIdOf(user), senderName: fullName(user), content, sentAt: iso(sentAt),
    ...(sessionId && { sessionId }),
  });

function addRunning(app, demo, admin, others) {
  const now = Date.now();
  const sync = addMeeting(
    app,
    admin,
    { title: 'Product sync', ...at(-1, 90) },
    { invitees: mails('demo', 'ines', 'farid', 'yuki') },
  );
  startMeeting(app, sync, now - 12 * minute);
  for (const user of [admin, ...others]) join(app, sync, user);
  says(app, sync, admin, 'Good morning! Notes are in the usual place.', now - 11 * minute);
  says(app, sync, others[0], 'I have two things for the end.', now - 9 * minute);
  says(app, sync, others[1], 'The build is green again.', now - 2 * minute);

  const office = addMeeting(
    app,
    demo,
    { title: 'Office hours', waitingRoomEnabled: true, ...at(-1, 120) },
    { invitees: mails('noor') },
  );
  startMeeting(app, office, now - 5 * minute);
  for (const [participantKey, participantName] of [
    ['g:visitor-1', 'Lena Fischer'],
    ['p:4420794600', '+44 20 7946 00••'],
  ]) {
    office.room.waiting.set(participantKey, {
      participantKey, participantName, isGuest: true, requestedAt: now, answeredRing: false,
    });
  }
}

function addPast(app, demo, others) {
  const retro = addMeeting(
    app,
    demo,
    { title: 'Retrospective', meetingStatus: 'ENDED', ...at(-50, 45) },
    { invitees: mails('ines', 'farid', 'noor') },
  );
  for (const days of [9, 2]) {
    const start = Date.now() - days * day;
    const attendees = [demo, ...others].map((user, i) => ({
      identity: `${user.id}-${retro.uuid}`, name: fullName(user), chatId: chatIdOf(user),
      joinedAt: start + i * minute, leftAt: start + 40 * minute,
    }));
    const session = addSession(app, retro, start, start + 41 * minute, attendees);
    says(app, retro, demo, 'What went well?', start + 2 * minute, session.id);
    says(app, retro, others[0], 'The release, by far.', start + 3 * minute, session.id);
    retro.recordings.unshift({
      id: app.world.nextId(), sessionId: session.id, name: 'Retrospective recording',
      status: 'COMPLETED', startedAt: session.startedAt, durationSeconds: 2, available: true,
    });
  }
  addLeftovers(app, retro);
}

// A recording without a web address, one that failed, and whiteboards: of a session and of none.
function addLeftovers(app, meeting) {
  const [newest] = meeting.sessions;
  const recording = {
    sessionId: newest.id, startedAt: newest.startedAt, durationSeconds: 2, available: true,
  };
  meeting.recordings.push(
    {
      ...recording, id: app.world.nextId(), name: 'Retro: part 2', status: 'COMPLETED',
      onlyHere: true,
    },
    {
      ...recording, id: app.world.nextId(), name: 'Retro: part 3', status: 'FAILED',
      available: false,
    },
  );
  for (const [title, sessionId] of [['What went well', newest.id], ['Ideas / next quarter']]) {
    const { opCount, ...files } = drawnBoard();
    const boardUuid = `board-${meeting.boards.length + 1}`;
    meeting.boards.push({
      id: app.world.nextId(), boardUuid, title, opCount, hasImage: true,
      createdAt: newest.startedAt, ...(sessionId && { sessionId }),
    });
    meeting.boardFiles.set(boardUuid, files);
  }
}

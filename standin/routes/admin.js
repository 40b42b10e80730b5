// The organisation's people and the platform's settings.
import { refuse } from '../http.js';
import {
  allUsers, changeUser, endSessions, findUser, fullName, pick, publicUser, sendInvitation, sendMail,
  sendPasswordReset,
} from '../people.js';

const day = 86400000;

function needUser({ app, params }) {
  const user = app.world.users.get(Number(params.userId));
  if (!user) throw refuse(404, 'This user does not exist');
  return user;
}

const matches = (user, words) =>
  `${fullName(user)} ${user.email}`.toLowerCase().includes((words ?? '').trim().toLowerCase());
const meetingsOf = (app, user) =>
  [...app.world.meetings.values()].filter(meeting => meeting.host === user);

const userRow = (app, user) => ({
  ...publicUser(user), createdAt: user.createdAt, name: fullName(user),
  status: user.isActive ? 'ACTIVE' : 'BLOCKED', meetingCount: meetingsOf(app, user).length,
});

function hosts({ app, query }) {
  const pending = app.world.invitations
    .filter(one => one.status === 'PENDING')
    .map(one => ({ ...one, invitationId: one.id, createdAt: one.invitedAt, firstName: one.name }));
  const all = [...allUsers(app).map(user => userRow(app, user)), ...pending]
    .filter(row => matches({ ...row, username: '' }, query.q))
    .filter(row => !query.status || query.status === 'ALL' || row.status === query.status)
    .filter(
      row =>
        (!query.from || row.createdAt.slice(0, 10) >= query.from) &&
        (!query.to || row.createdAt.slice(0, 10) <= query.to),
    );
  const page = Number(query.page) || 0;
  const size = Number(query.size) || 10;
  return {
    hosts: all.slice(page * size, (page + 1) * size), page, size, totalElements: all.length,
    totalPages: Math.ceil(all.length / size),
  };
}

const steps = { daily: 1, weekly: 7, monthly: 30 };

function analytics({ app, query }) {
  const range = steps[query.range] ? query.range : 'daily';
  const step = steps[range] * day;
  const start = Date.now() - 12 * step;
  const meetings = [...app.world.meetings.values()];
  const created = meetings.filter(one => Date.parse(one.info.createdAt) >= start);
  const ran = meetings.flatMap(one => one.sessions).filter(one => Date.parse(one.startedAt) >= start);
  const visits = ran.flatMap(one => one.attendees);
  const points = Array.from({ length: 12 }, (_, i) => {
    const from = start + i * step;
    const within = time => Date.parse(time) >= from && Date.parse(time) < from + step;
    return {
      date: new Date(from + step).toISOString().slice(0, 10),
      created: created.filter(one => within(one.info.createdAt)).length,
      ran: ran.filter(one => within(one.startedAt)).length,
    };
  });
  return {
    range, points, activeUsers: allUsers(app).filter(user => user.isActive).length,
    meetingsCreated: created.length, meetingsRan: ran.length,
    averageParticipants: ran.length && visits.length / ran.length,
    usersCreating: new Set(created.map(one => one.host)).size,
    usersJoining: new Set(visits.map(one => one.chatId)).size,
  };
}

function storage({ app }) {
  const bytesOf = fits =>
    [...app.world.files]
      .filter(([id, file]) => fits(id, file))
      .reduce((sum, [, file]) => sum + file.bytes.length, 0);
  const isRecording = id => id === 'sample.mp4';
  const isFilm = id => id === 'film.webm';
  return {
    usedBytes: bytesOf(() => true), recordingBytes: bytesOf(isRecording),
    chatBytes: bytesOf(id => !isRecording(id) && !isFilm(id)), otherBytes: bytesOf(isFilm),
  };
}

function inviteUser({ app, body }) {
  if (!/@/.test(body.email)) throw refuse(400, 'Enter a valid email address');
  if (findUser(app, body.email)) throw refuse(409, 'This person has an account already');
  const known = app.world.invitations.find(
    one => one.email === body.email && one.status === 'PENDING',
  );
  const invitation = known ?? { id: app.world.nextId(), ...pick(body, ['name', 'email']) };
  if (!known) app.world.invitations.push(invitation);
  sendInvitation(app, invitation);
  return { success: true };
}

function needInvitation({ app, params }) {
  const found = app.world.invitations.find(one => one.id === Number(params.invitationId));
  if (!found) throw refuse(404, 'This invitation does not exist');
  return found;
}

function setActive(c) {
  const user = needUser(c);
  if (user === c.user) throw refuse(409, 'You can not block yourself');
  if (!c.body.active) endSessions(c.app, user, 'ACCOUNT_DISABLED');
  changeUser(c.app, user, { isActive: Boolean(c.body.active) });
  return { success: true };
}

function removeHost(c) {
  setActive({ ...c, body: { active: false } });
  return { success: true, graceDays: 30 };
}

function rename(c) {
  const [firstName, ...rest] = String(c.body.name ?? '')
    .trim()
    .split(/\s+/);
  if (!firstName) throw refuse(400, 'A name is needed');
  changeUser(c.app, needUser(c), { firstName, lastName: rest.join(' ') });
  return { success: true };
}

function setRole(c) {
  if (!['OWNER', 'SUPER_ADMIN', 'ADMIN', 'MEMBER', 'USER'].includes(c.body.role))
    throw refuse(400, 'Not a role');
  changeUser(c.app, needUser(c), { role: c.body.role });
  return { success: true };
}

const clientFields = ['clientKey', 'clientName', 'allowedIps', 'active'];

function saveClient({ app, params, body }) {
  const { ssoClients } = app.world;
  let client = ssoClients.find(one => one.id === Number(params.clientId));
  if (params.clientId && !client) throw refuse(404, 'This client does not exist');
  if (!client) {
    if (!body.clientKey) throw refuse(400, 'A client needs a key');
    if (ssoClients.some(one => one.clientKey === body.clientKey))
      throw refuse(409, 'This client key exists already');
    ssoClients.push((client = { id: app.world.nextId(), createdAt: new Date().toISOString() }));
  }
  Object.assign(client, pick(body, clientFields));
  if (body.secret) client.secretSource = 'DATABASE';
  return { success: true, client };
}

// Passwords are taken, never given.
const shownSettings = app => ({ ...app.world.settings, smtpPassword: '' });

export default [
  ['GET', '/admin/analytics', 'admin', analytics],
  [
    'GET',
    '/admin/service-health',
    'admin',
    () => ({
      status: 'UP', version: '1.0.0', javaVersion: '21', uptimeSeconds: Math.round(process.uptime()),
    }),
  ],
  ['GET', '/admin/storage-stats', 'admin', storage],
  ['GET', '/admin/hosts', 'admin', hosts],
  [
    'GET',
    '/admin/users',
    'admin',
    ({ app, query }) => ({
      users: allUsers(app)
        .filter(user => matches(user, query.q))
        .map(user => userRow(app, user)),
    }),
  ],
  ['POST', '/admin/users/invite', 'admin', inviteUser],
  [
    'GET', '/admin/users/invitations', 'admin',
    ({ app }) => ({ invitations: app.world.invitations }),
  ],
  [
    'DELETE',
    '/admin/users/invitations/{invitationId}',
    'admin',
    c => {
      needInvitation(c).status = 'REVOKED';
      for (const [ticket, { data }] of c.app.world.tickets)
        if (data === needInvitation(c)) c.app.world.tickets.delete(ticket);
      return { success: true };
    },
  ],
  [
    'POST',
    '/admin/users/invitations/{invitationId}/reinvite',
    'admin',
    c => {
      sendInvitation(c.app, needInvitation(c));
      return { success: true };
    },
  ],
  ['DELETE', '/admin/users/{userId}', 'admin', removeHost],
  ['PUT', '/admin/users/{userId}/name', 'admin', rename],
  ['PUT', '/admin/users/{userId}/active', 'admin', setActive],
  ['PUT', '/admin/users/{userId}/role', 'admin', setRole],
  [
    'POST',
    '/admin/users/{userId}/password-reset',
    'admin',
    c => {
      sendPasswordReset(c.app, needUser(c));
      return { success: true };
    },
  ],
  ['GET', '/platform/settings', 'admin', ({ app }) => ({ settings: shownSettings(app) })],
  [
    'PUT', '/platform/settings', 'admin',
    ({ app, body }) => {
      Object.assign(app.world.settings, body);
      return { settings: shownSettings(app) };
    },
  ],
  [
    'POST',
    '/platform/settings/test-email',
    'admin',
    ({ app, body }) => {
      if (!/@/.test(body.to)) return { success: false, message: 'This is not an email address' };
      sendMail(app, body.to, 'Test message', 'The mail settings work');
      return { success: true, message: `A test message went to ${body.to}` };
    },
  ],
  ['GET', '/platform/sso-clients', 'admin', ({ app }) => ({ clients: app.world.ssoClients })],
  ['POST', '/platform/sso-clients', 'admin', saveClient],
  ['PUT', '/platform/sso-clients/{clientId}', 'admin', saveClient],
  [
    'DELETE',
    '/platform/sso-clients/{clientId}',
    'admin',
    ({ app, params }) => {
      app.world.ssoClients = app.world.ssoClients.filter(one => one.id !== Number(params.clientId));
      return { success: true };
    },
  ],
  ['GET', '/platform/sso-audit', 'admin', ({ app }) => ({ events: app.world.audit })],
  ['GET', '/platform/app-updates', 'admin', ({ app }) => ({ platforms: app.world.appUpdates })],
  [
    'PUT', '/platform/app-updates', 'admin',
    ({ app, body }) => ({ platforms: Object.assign(app.world.appUpdates, body) }),
  ],
];

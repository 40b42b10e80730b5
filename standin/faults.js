// Misbehaving on request, and looking behind the scenes: everything below /test/.
import { refuse } from './http.js';
import {
  addMessage, fullNameOf, iso, needMeeting, startMeeting, endMeeting, tellChat,
} from './meetings.js';
import { endSessions, findUser, issueTicket, openSession } from './people.js';
import { addMany } from './seed.js';

// A fault is { method?, path, times, delayMs?, slowMs?, status?, body?, type?, cut?, drop?, bytes? }; path may end in "*".
export function takeFault(app, method, path) {
  const fits = one =>
    (!one.method || one.method === method) &&
    (one.path.endsWith('*') ? path.startsWith(one.path.slice(0, -1)) : one.path === path);
  const fault = app.faults.find(fits);
  if (fault && --fault.times <= 0) app.faults.splice(app.faults.indexOf(fault), 1);
  return fault;
}

function addFault({ app, body }) {
  if (!body.path?.startsWith('/') && body.path !== '*')
    throw refuse(400, 'A fault needs a path such as "/users/profile"');
  app.faults.push({ times: 1, ...body });
  return { faults: app.faults };
}

function needUser(app, name) {
  const user = findUser(app, name ?? 'demo');
  if (!user) throw refuse(404, 'There is no such user');
  return user;
}

// { drop } ends open connections, { refuse: n } turns the next n away, { silent } keeps them open without a word.
// With { user } only that user's connections are meant.
function disturbChannel({ app, body }) {
  if (body.refuse !== undefined) app.refuseChannel = body.refuse;
  const user = body.user && needUser(app, body.user);
  for (const peer of app.hub.peers) {
    if (user && peer.who?.user !== user) continue;
    if (body.silent !== undefined) peer.silent = body.silent;
    if (body.drop) peer.socket.terminate();
  }
  return { connections: app.hub.peers.size };
}

// { destination, body } reaches the subscribers (of one user, if named); { raw } goes to everybody as it is.
function push({ app, body }) {
  if (body.raw !== undefined) {
    for (const peer of app.hub.peers) peer.socket.send(body.raw);
    return {};
  }
  const owner = body.user && needUser(app, body.user);
  app.hub.publish(body.destination, body.body, who => !owner || who?.user === owner);
  return {};
}

// Any field of the meeting record, and { authenticatedOnly, running }; with a reason why it no longer runs.
function changeMeeting({ app, params, body }) {
  const meeting = needMeeting(app, params.id);
  const { authenticatedOnly, running, reason, ...info } = body;
  if (authenticatedOnly !== undefined) meeting.authenticatedOnly = authenticatedOnly;
  Object.assign(meeting.info, info);
  if (running === true) startMeeting(app, meeting);
  if (running === false) endMeeting(app, meeting, reason);
  return { meeting: meeting.info };
}

// { content, from, message, times }: with `times`, so many messages that are there already.
function say({ app, params, body }) {
  const meeting = needMeeting(app, params.id);
  const senderChatId = body.from ?? 'u:3';
  const write = content =>
    addMessage(app, meeting, {
      senderChatId, senderName: fullNameOf(app, meeting, senderChatId), ...body.message, content,
    });
  for (let number = 1; number <= (body.times ?? 0); number++) write(`${body.content} ${number}`);
  if (body.times) return {};
  const message = write(body.content);
  tellChat(app, meeting, message);
  return { id: message.id };
}

export const testRoutes = [
  [
    'POST',
    '/test/meetings',
    'open',
    ({ app, body }) => {
      addMany(app, needUser(app, body.user), body.times ?? 1000);
      return {};
    },
  ],
  [
    'POST',
    '/test/reset',
    'open',
    ({ app }) => {
      app.reset();
      return {};
    },
  ],
  ['GET', '/test/faults', 'open', ({ app }) => ({ faults: app.faults })],
  ['POST', '/test/faults', 'open', addFault],
  [
    'DELETE',
    '/test/faults',
    'open',
    ({ app }) => {
      app.faults.length = 0;
      return {};
    },
  ],
  [
    'POST',
    '/test/down',
    'open',
    ({ app, body }) => {
      app.downUntil = Date.now() + (body.ms ?? 1000);
      for (const peer of app.hub.peers) peer.socket.terminate();
      app.endIdleLines();
      return { until: iso(app.downUntil) };
    },
  ],
  ['POST', '/test/channel', 'open', disturbChannel],
  [
    'POST',
    '/test/copy',
    'open',
    ({ app, body }) => {
      app.copy.lateMs = body.lateMs;
      return {};
    },
  ],
  ['POST', '/test/push', 'open', push],
  [
    'POST',
    '/test/tokens',
    'open',
    ({ app, body }) => {
      app.accessSeconds = body.accessSeconds;
      return {};
    },
  ],
  ['POST', '/test/session', 'open', ({ app, body }) => openSession(app, needUser(app, body.user))],
  [
    'POST',
    '/test/revoke',
    'open',
    ({ app, body }) => {
      endSessions(app, needUser(app, body.user), body.code);
      return {};
    },
  ],
  [
    'POST',
    '/test/sso',
    'open',
    ({ app, body }) => ({
      ticket: issueTicket(app, 'sso', { userId: needUser(app, body.user).id }),
    }),
  ],
  ['POST', '/test/meetings/{id}', 'open', changeMeeting],
  ['POST', '/test/meetings/{id}/chat', 'open', say],
  [
    'POST',
    '/test/meetings/{id}/ring',
    'open',
    ({ app, params, body }) => {
      app.ring(needMeeting(app, params.id), [needUser(app, body.user).id], body);
      return {};
    },
  ],
  ['GET', '/test/mails', 'open', ({ app }) => ({ mails: app.world.mails })],
  ['GET', '/test/requests', 'open', ({ app }) => ({ requests: app.requests })],
  [
    'DELETE',
    '/test/requests',
    'open',
    ({ app }) => {
      app.requests.length = app.hub.frames.length = 0;
      return {};
    },
  ],
  ['GET', '/test/frames', 'open', ({ app }) => ({ frames: app.hub.frames })],
];

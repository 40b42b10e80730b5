// Accounts: users, their sessions, and what a real service would send them by e-mail.
import { randomInt, randomUUID } from 'node:crypto';
import { isExpired, readToken, signToken } from './jwt.js';
import { lean } from './lean.js';
import { refuse } from './http.js';

const publicFields = [
  'id', 'email', 'username', 'firstName', 'lastName', 'profilePictureUrl', 'personalMeetingId',
  'isActive', 'emailVerified', 'passwordLoginEnabled', 'provisionedVia', 'role',
];

export const pick = (from, names) =>
  Object.fromEntries(names.filter(name => from[name] != null).map(name => [name, from[name]]));
export const publicUser = user => lean(pick(user, publicFields));
// Not everybody has told his name.
export const fullName = user => [user.firstName, user.lastName].filter(Boolean).join(' ');
export const isAdmin = user => ['OWNER', 'SUPER_ADMIN', 'ADMIN'].includes(user.role);
export const chatIdOf = user => `u:${user.id}`;
export const allUsers = app => [...app.world.users.values()];

export function findUser(app, name) {
  const wanted = String(name ?? '')
    .trim()
    .toLowerCase();
  return allUsers(app).find(user =>
    [user.email, user.username, String(user.id)].some(own => own.toLowerCase() === wanted),
  );
}

export function addUser(app, fields) {
  const { world } = app;
  if (findUser(app, fields.email))
    throw refuse(409, 'An account with this email already exists', { code: 'EMAIL_TAKEN' });
  const username = fields.username || fields.email.split('@')[0];
  if (findUser(app, username))
    throw refuse(409, 'This username is already taken', { code: 'USERNAME_TAKEN' });
  const id = world.users.size + 1; // short: one names people in the media room by it
  const user = {
    id, personalMeetingId: String(5550000000000000 + id), isActive: true, emailVerified: true,
    passwordLoginEnabled: true, provisionedVia: 'DIRECT', role: 'USER',
    createdAt: new Date().toISOString(), ...fields, username, epoch: 1, settings: {}, contacts: [],
  };
  world.users.set(id, user);
  return user;
}

// Sessions. Tokens carry the user's epoch: raising it ends every session that was open until then.

export function openSession(app, user) {
  const claims = { sub: String(user.id), epoch: user.epoch, jti: randomUUID() };
  return {
    accessToken: signToken({ ...claims, use: 'access' }, app.secret, app.accessSeconds),
    refreshToken: signToken({ ...claims, use: 'refresh' }, app.secret, 30 * 86400),
    user: publicUser(user),
  };
}

export function userOfToken(app, token, use = 'access') {
  const claims = readToken(token, app.secret);
  const user = app.world.users.get(Number(claims?.sub));
  if (claims?.use !== use || !user)
    throw refuse(401, 'Unauthorized: this sign-in is no longer valid', { code: 'TOKEN_UNUSABLE' });
  if (!user.isActive)
    throw refuse(401, 'Unauthorized: this account is not active', { code: 'ACCOUNT_DISABLED' });
  if (claims.epoch < user.epoch)
    throw refuse(401, 'Unauthorized: this session has ended', { code: user.endCode });
  if (isExpired(claims)) throw refuse(401, 'Unauthorized: the token has expired');
  return user;
}

export function endSessions(app, user, code = 'SESSION_REVOKED') {
  user.epoch++;
  user.endCode = code;
  app.hub.publish(`/topic/user/${user.id}/session`, { type: 'SESSION', reason: code });
}

export function changeUser(app, user, fields) {
  Object.assign(user, fields);
  app.hub.publish(`/topic/user/${user.id}/profile`, { type: 'PROFILE' });
  return publicUser(user);
}

// Post. Secrets that travel by e-mail are the only ones that are ever printed.

export function sendMail(app, to, subject, text) {
  app.world.mails.push({ to, subject, text, sentAt: new Date().toISOString() });
  app.print(`[mail] to ${to}: ${subject}: ${text}`);
}

export function sendCode(app, user) {
  const code = String(randomInt(1e6)).padStart(6, '0');
  user.code = { code, until: Date.now() + 10 * 60000 };
  sendMail(app, user.email, 'Your verification code', code);
}

// One-time tickets behind links: password resets, invitations, single sign-on.

export function issueTicket(app, kind, data, minutes = 60) {
  const ticket = randomUUID().replaceAll('-', '');
  app.world.tickets.set(ticket, { kind, data, until: Date.now() + minutes * 60000 });
  return ticket;
}

export function ticketData(app, kind, ticket, { use = false } = {}) {
  const found = app.world.tickets.get(ticket);
  if (found?.kind !== kind || found.until < Date.now()) return null;
  if (use) app.world.tickets.delete(ticket);
  return found.data;
}

export function sendInvitation(app, invitation) {
  for (const [ticket, { data }] of app.world.tickets)
    if (data === invitation) app.world.tickets.delete(ticket);
  const minutes = 24 * 60;
  const now = Date.now();
  Object.assign(invitation, {
    status: 'PENDING', invitedAt: new Date(now).toISOString(),
    expiresAt: new Date(now + minutes * 60000).toISOString(),
  });
  const token = issueTicket(app, 'invitation', invitation, minutes);
  const { web } = app.addresses;
  sendMail(
    app,
    invitation.email,
    'You are invited',
    `${web}/accept-invite?token=${token} or ${web}/decline-invite?token=${token}`,
  );
}

export function sendPasswordReset(app, user) {
  const token = issueTicket(app, 'reset', { userId: user.id });
  sendMail(
    app,
    user.email,
    'Reset your password',
    `${app.addresses.web}/reset-password?token=${token}`,
  );
}

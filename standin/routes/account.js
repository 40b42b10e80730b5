// Signing in and everything around it, the user's own profile, settings and contacts.
import { createHash } from 'node:crypto';
import {
  addUser, allUsers, changeUser, endSessions, findUser, fullName, openSession, pick, publicUser,
  sendCode, sendPasswordReset, ticketData, userOfToken,
} from '../people.js';
import { refuse } from '../http.js';
import { lean } from '../lean.js';
import { redeemGoogleCode } from '../google.js';
import { addPersonalMeeting } from '../seed.js';

const signedIn = (app, user) => ({ data: openSession(app, user) });

function checkPassword(password) {
  if (String(password ?? '').length < 8)
    throw refuse(400, 'The password must have at least 8 characters');
  return password;
}

function login({ app, body }) {
  const user = findUser(app, body.username);
  if (!user?.passwordLoginEnabled || user.password !== body.password)
    throw refuse(401, 'Invalid username or password');
  if (!user.isActive)
    throw refuse(401, 'Your account is no longer active', { code: 'ACCOUNT_DISABLED' });
  if (!user.emailVerified) {
    sendCode(app, user);
    throw refuse(401, 'Please verify your email address', { code: 'EMAIL_NOT_VERIFIED' });
  }
  return signedIn(app, user);
}

function register({ app, body }) {
  const errors = {};
  if (!/^[^@\s]+@[^@\s]+\.[^@\s]+$/.test(body.email ?? ''))
    errors.email = 'Enter a valid email address';
  if (String(body.password ?? '').length < 8)
    errors.password = 'The password must have at least 8 characters';
  if (body.password !== body.confirmPassword) errors.confirmPassword = 'Passwords do not match';
  if (Object.keys(errors).length) throw refuse(422, 'Please check your input', { errors });
  const user = addUser(app, {
    ...pick(body, ['email', 'password', 'firstName', 'lastName', 'organizationName']),
    emailVerified: false,
  });
  addPersonalMeeting(app, user);
  sendCode(app, user);
  return {
    success: true, message: 'Your account has been created. Please verify your email address.',
    user: publicUser(user), verificationEmailSent: user.email, registeredAt: user.createdAt,
  };
}

function verifyEmail({ app, body }) {
  const user = findUser(app, body.email);
  if (!user?.code || user.code.code !== body.code)
    throw refuse(400, 'This code is not correct', { code: 'INVALID_CODE' });
  if (user.code.until < Date.now())
    throw refuse(400, 'This code has expired', { code: 'CODE_EXPIRED' });
  Object.assign(user, { emailVerified: true, code: null });
  return { success: true };
}

function resendCode({ app, body }) {
  const user = findUser(app, body.email);
  if (user && !user.emailVerified) sendCode(app, user);
  return { success: true };
}

function resetPassword({ app, body }) {
  checkPassword(body.newPassword);
  const user = app.world.users.get(ticketData(app, 'reset', body.token, { use: true })?.userId);
  if (!user) throw refuse(400, 'This reset link is invalid or has expired');
  Object.assign(user, { password: body.newPassword, passwordLoginEnabled: true });
  endSessions(app, user);
  return { success: true };
}

function changePassword({ app, user, body }) {
  checkPassword(body.newPassword);
  if (user.passwordLoginEnabled && user.password !== body.currentPassword)
    throw refuse(400, 'Your current password is not correct');
  if (body.username && ![undefined, user].includes(findUser(app, body.username)))
    throw refuse(409, 'This username is already taken');
  Object.assign(user, {
    password: body.newPassword, passwordLoginEnabled: true, ...pick(body, ['username']),
  });
  endSessions(app, user);
  return { success: true };
}

function acceptInvitation({ app, body }) {
  const invitation = ticketData(app, 'invitation', body.token);
  if (!invitation) throw refuse(400, 'This invitation link is invalid or has expired');
  const [firstName, ...rest] = (invitation.name ?? '').split(' ');
  checkPassword(body.password);
  const user = addUser(app, {
    email: invitation.email, username: body.username, password: body.password, firstName,
    lastName: rest.join(' '), provisionedVia: 'INVITATION',
  });
  addPersonalMeeting(app, user);
  ticketData(app, 'invitation', body.token, { use: true });
  invitation.status = 'ACCEPTED';
  return { success: true, user: publicUser(user) };
}

function declineInvitation({ app, query }) {
  const invitation = ticketData(app, 'invitation', query.token, { use: true });
  if (!invitation) throw refuse(404, 'This invitation link is no longer valid.');
  invitation.status = 'REJECTED';
  return { success: true };
}

function consumeTicket({ app, body }) {
  const user = app.world.users.get(ticketData(app, 'sso', body.ticket, { use: true })?.userId);
  app.world.audit.unshift({
    id: app.world.nextId(), event: user ? 'TICKET_CONSUMED' : 'TICKET_REFUSED', email: user?.email,
    result: user ? 'SUCCESS' : 'REFUSED', createdAt: new Date().toISOString(),
  });
  if (!user) throw refuse(401, 'This sign-in link is invalid or has expired');
  return signedIn(app, user);
}

function googleSignIn({ app, body }) {
  const challenge = createHash('sha256').update(String(body.codeVerifier)).digest('base64url');
  const user = redeemGoogleCode(app, body.code, challenge, body.redirectUri);
  if (!user) throw refuse(401, 'Google did not confirm this sign-in');
  return signedIn(app, user);
}

function uploadAvatar({ app, user, files }) {
  if (!files.file?.bytes.length) throw refuse(400, 'No picture was sent');
  if (!files.file.type.startsWith('image/')) throw refuse(415, 'This file is not a picture');
  // A new picture comes in the place of the old one.
  const key = `avatars/${user.id}`;
  app.world.files.set(key, files.file);
  return { user: changeUser(app, user, { profilePictureUrl: app.fileUrl(key) }) };
}

function deleteAccount({ app, user, body }) {
  if (typeof body.confirmation !== 'string') throw refuse(400, 'The confirmation is missing');
  user.isActive = false;
  endSessions(app, user, 'ACCOUNT_DISABLED');
  return {
    success: true, data: { purgeAfter: new Date(Date.now() + 30 * 86400000).toISOString() },
  };
}

const defaultSettings = {
  timeZone: null, defaultMeetingDurationMinutes: 30, autoCopyInvitation: false,
  meetingReminders: true, incomingCallRing: true, defaultRequirePasscode: false,
  defaultWaitingRoom: false, waitingRoomScope: 'EVERYONE', defaultAuthenticatedOnly: false,
  defaultDialInEnabled: false, hideDialInNumbers: false, autoLockMinutes: null, autoRecord: false,
  recordingLocation: 'CLOUD', autoTranscript: false, retentionDays: null,
};
const settingsOf = user => lean({ ...defaultSettings, ...user.settings });

function changeSettings({ user, body }) {
  for (const name of Object.keys(body))
    if (name in defaultSettings) user.settings[name] = body[name];
  return { success: true };
}

function contactView(app, contact) {
  const known = app.world.users.get(contact.contactUserId) ?? findUser(app, contact.contactEmail);
  return lean({
    ...contact, registered: Boolean(known), contactUserId: known?.id,
    profilePictureUrl: known?.profilePictureUrl,
  });
}

function needContact(user, id) {
  const contact = user.contacts.find(one => one.id === Number(id));
  if (!contact) throw refuse(404, 'This contact does not exist');
  return contact;
}

function addContact({ app, user, body }) {
  if (!body.contactEmail) throw refuse(400, 'A contact needs an email address');
  if (user.contacts.some(one => one.contactEmail === body.contactEmail))
    throw refuse(409, 'This person is already in your contacts');
  const contact = {
    id: app.world.nextId(), createdAt: new Date().toISOString(),
    ...pick(body, ['contactName', 'contactEmail', 'contactUserId']),
  };
  user.contacts.push(contact);
  return { contact: contactView(app, contact) };
}

function searchUsers({ app, user, query }) {
  const words = (query.q ?? '').trim().toLowerCase();
  const fits = one =>
    one !== user &&
    one.isActive &&
    `${fullName(one)} ${one.email} ${one.username}`.toLowerCase().includes(words);
  return { users: words ? allUsers(app).filter(fits).slice(0, 20).map(publicUser) : [] };
}

export default [
  ['POST', '/auth/login', 'open', login],
  ['POST', '/auth/register', 'open', register],
  [
    'POST', '/auth/refresh', 'open',
    ({ app, body }) => signedIn(app, userOfToken(app, body.refreshToken, 'refresh')),
  ],
  [
    'POST',
    '/auth/forgot-password',
    'open',
    ({ app, body }) => {
      const user = findUser(app, body.email);
      if (user) sendPasswordReset(app, user);
      return { success: true };
    },
  ],
  ['POST', '/auth/reset-password', 'open', resetPassword],
  [
    'GET', '/auth/reset-password/validate', 'open',
    ({ app, query }) => ({ valid: Boolean(ticketData(app, 'reset', query.token)) }),
  ],
  ['POST', '/auth/google/desktop', 'open', googleSignIn],
  ['POST', '/sso/consume', 'open', consumeTicket],
  ['POST', '/auth/verify-email', 'open', verifyEmail],
  ['POST', '/auth/resend-verification', 'open', resendCode],
  [
    'GET',
    '/auth/invitation-info',
    'open',
    ({ app, query }) => {
      const invitation = ticketData(app, 'invitation', query.token);
      return invitation ? { valid: true, email: invitation.email } : { valid: false };
    },
  ],
  ['POST', '/auth/accept-invite', 'open', acceptInvitation],
  ['POST', '/auth/invitation-decline', 'open', declineInvitation],
  ['GET', '/users/profile', 'user', ({ user }) => ({ user: publicUser(user) })],
  [
    'PUT',
    '/users/profile',
    'user',
    ({ app, user, body }) => ({
      user: changeUser(app, user, pick(body, ['firstName', 'lastName'])),
    }),
  ],
  ['POST', '/users/profile/avatar', 'user', uploadAvatar],
  ['POST', '/users/password', 'user', changePassword],
  ['DELETE', '/users/me', 'user', deleteAccount],
  ['GET', '/users/me/settings', 'user', ({ user }) => settingsOf(user)],
  ['PUT', '/users/me/settings', 'user', changeSettings],
  [
    'GET', '/users/me/contacts', 'user',
    ({ app, user }) => ({ contacts: user.contacts.map(one => contactView(app, one)) }),
  ],
  ['POST', '/users/me/contacts', 'user', addContact],
  [
    'PUT',
    '/users/me/contacts/{contactId}',
    'user',
    ({ app, user, params, body }) => ({
      contact: contactView(
        app,
        Object.assign(
          needContact(user, params.contactId),
          pick(body, ['contactName', 'contactEmail']),
        ),
      ),
    }),
  ],
  [
    'DELETE',
    '/users/me/contacts/{contactId}',
    'user',
    ({ user, params }) => {
      user.contacts.splice(user.contacts.indexOf(needContact(user, params.contactId)), 1);
      return { success: true };
    },
  ],
  ['GET', '/users/search', 'user', searchUsers],
];

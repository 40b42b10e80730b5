import assert from 'node:assert/strict';
import { createHash } from 'node:crypto';
import { after, before, test } from 'node:test';
import { open } from '../client.js';

let s;
before(async () => {
  s = await open();
});
after(() => s.close());

const post = (path, body, token) => s.api('POST', path, { body, token });
const lastMail = async to =>
  (await s.test('GET', '/mails')).body.mails.filter(mail => mail.to === to).pop().text;

test('a sign-in can be used, renewed and ended', async () => {
  assert.equal((await post('/auth/login', { username: 'demo', password: 'wrong' })).status, 401);
  const { data } = (
    await post('/auth/login', { username: ' DEMO@example.com', password: 'palvora1' })
  ).body;
  assert.equal(
    (await s.api('GET', '/users/profile', { token: data.accessToken })).body.user.username,
    'demo',
  );
  assert.equal((await s.api('GET', '/users/profile')).status, 401);
  assert.equal(
    (await s.api('GET', '/users/profile', { token: data.refreshToken })).body.code,
    'TOKEN_UNUSABLE',
  );

  const renewed = (await post('/auth/refresh', { refreshToken: data.refreshToken })).body.data;
  assert.notEqual(renewed.accessToken, data.accessToken);

  await post(
    '/users/password',
    { currentPassword: 'palvora1', newPassword: 'another-one' },
    renewed.accessToken,
  );
  assert.equal(
    (await s.api('GET', '/users/profile', { token: data.accessToken })).body.code,
    'SESSION_REVOKED',
  );
  assert.equal((await post('/auth/refresh', { refreshToken: data.refreshToken })).status, 401);
  assert.equal(
    (await post('/auth/login', { username: 'demo', password: 'another-one' })).status, 200,
  );
});

test('access tokens expire as told', async () => {
  await s.test('POST', '/tokens', { body: { accessSeconds: -1 } });
  const { accessToken } = await s.session('ines');
  await s.test('POST', '/tokens', { body: { accessSeconds: 3600 } });
  const refused = await s.api('GET', '/users/profile', { token: accessToken });
  assert.equal(refused.status, 401);
  assert.equal(refused.body.code, undefined);
});

test('registration is completed by the code from the e-mail', async () => {
  const email = 'new@example.com';
  const person = {
    email, password: 'long enough', confirmPassword: 'long enough', firstName: 'New',
    lastName: 'Person', organizationName: '',
  };
  assert.deepEqual(
    Object.keys((await post('/auth/register', { ...person, password: 'x' })).body.errors),
    ['password', 'confirmPassword'],
  );
  assert.equal((await post('/auth/register', person)).body.verificationEmailSent, email);
  assert.equal(
    (await post('/auth/login', { username: email, password: person.password })).body.code,
    'EMAIL_NOT_VERIFIED',
  );
  assert.equal(
    (await post('/auth/verify-email', { email, code: 'nope' })).body.code,
    'INVALID_CODE',
  );
  assert.equal(
    (await post('/auth/verify-email', { email, code: await lastMail(email) })).status,
    200,
  );
  const { user, accessToken: token } = (
    await post('/auth/login', { username: email, password: person.password })
  ).body.data;
  assert.equal(
    (await s.api('GET', `/meetings/public/${user.personalMeetingId}`)).body.meeting.isPersonal,
    true,
  );
  const move = meetingId =>
    s.api('PUT', '/meetings/personal/meeting-id', { body: { meetingId }, token });
  assert.equal((await move('1234567890')).status, 400);
  assert.equal((await move('1234 5678 9012 3456')).body.meeting?.meetingUuid, '1234567890123456');
  assert.ok(s.printed.every(line => !line.includes(person.password)));
});

test('links from e-mails work once', async () => {
  const tokenIn = text => /token=(\w+)/.exec(text)[1];
  await post('/auth/forgot-password', { email: 'farid@example.com' });
  const token = tokenIn(await lastMail('farid@example.com'));
  assert.equal(
    (await s.api('GET', `/auth/reset-password/validate?token=${token}`)).body.valid,
    true,
  );
  assert.equal(
    (await post('/auth/reset-password', { token, newPassword: 'brand new one' })).status,
    200,
  );
  assert.equal(
    (await post('/auth/reset-password', { token, newPassword: 'brand new two' })).status,
    400,
  );

  const admin = (await s.session('admin')).accessToken;
  await post('/admin/users/invite', { name: 'Guest Star', email: 'star@example.com' }, admin);
  const invitation = tokenIn(await lastMail('star@example.com'));
  assert.deepEqual((await s.api('GET', `/auth/invitation-info?token=${invitation}`)).body, {
    valid: true, email: 'star@example.com',
  });
  assert.equal(
    (
      await post('/auth/accept-invite', {
        token: invitation, username: 'star', password: 'twinkle twinkle',
      })
    ).status,
    200,
  );
  assert.equal((await s.api('GET', `/auth/invitation-info?token=${invitation}`)).body.valid, false);

  const { ticket } = (await s.test('POST', '/sso', { body: { user: 'noor' } })).body;
  assert.equal((await post('/sso/consume', { ticket })).body.data.user.username, 'noor');
  assert.equal((await post('/sso/consume', { ticket })).status, 401);
});

test('the Google page gives a code only to whoever knows the verifier', async () => {
  const codeVerifier = 'v'.repeat(64);
  const redirectUri = 'http://localhost:4000';
  const authorise = async more => {
    const query = new URLSearchParams({
      client_id: 'app', redirect_uri: redirectUri, response_type: 'code',
      scope: 'openid email profile', state: 'xyz',
      code_challenge: createHash('sha256').update(codeVerifier).digest('base64url'),
      code_challenge_method: 'S256', ...more,
    });
    return s.web('GET', `/google/auth?${query}`);
  };
  assert.equal((await authorise({ code_challenge_method: 'plain' })).status, 400);
  assert.match((await authorise()).text, /Yuki Tanabe/);
  const codeFor = async () => {
    const back = new URL((await authorise({ login: 'yuki' })).headers.get('location'));
    assert.equal(back.searchParams.get('state'), 'xyz');
    return back.searchParams.get('code');
  };
  assert.equal(
    (
      await post('/auth/google/desktop', {
        code: await codeFor(), codeVerifier: 'w'.repeat(64), redirectUri,
      })
    ).status,
    401,
  );
  const { body } = await post('/auth/google/desktop', {
    code: await codeFor(), codeVerifier, redirectUri,
  });
  assert.equal(body.data.user.username, 'yuki');
});

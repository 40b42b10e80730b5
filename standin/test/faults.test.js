import assert from 'node:assert/strict';
import { after, before, beforeEach, test } from 'node:test';
import { open } from '../client.js';

let s;
before(async () => {
  s = await open();
});
beforeEach(() => s.test('POST', '/reset'));
after(() => s.close());

const fault = body => s.test('POST', '/faults', { body: { path: '/public/config', ...body } });
const config = () => s.api('GET', '/public/config');

test('a fault happens as often as asked', async () => {
  await fault({ status: 503, body: { message: 'Busy' }, times: 2 });
  assert.deepEqual(
    [(await config()).status, (await config()).body.message, (await config()).status],
    [503, 'Busy', 200],
  );
});

test('answers can be cut off, dropped, late and huge', async () => {
  for (const kind of [{ cut: true }, { drop: true }]) {
    await fault(kind);
    await assert.rejects(config());
  }
  await fault({ bytes: 3e6 });
  assert.ok((await config()).text.length > 3e6);
  await fault({ delayMs: 120 });
  const start = Date.now();
  assert.equal((await config()).status, 200);
  assert.ok(Date.now() - start >= 115);
});

test('the channel can be refused, dropped and revoked', async () => {
  await s.test('POST', '/channel', { body: { refuse: 1 } });
  assert.equal((await s.channel({}).next()).command, 'CLOSED');
  const peer = s.channel({});
  assert.equal((await peer.next()).command, 'CONNECTED');
  await s.test('POST', '/channel', { body: { drop: true } });
  assert.equal((await peer.next()).command, 'CLOSED');
  const { accessToken } = await s.session('demo');
  await s.test('POST', '/revoke', { body: { user: 'demo', code: 'TOKEN_UNUSABLE' } });
  assert.equal(
    (await s.api('GET', '/users/profile', { token: accessToken })).body.code,
    'TOKEN_UNUSABLE',
  );
});

test('the service can be away for a while', async () => {
  await s.test('POST', '/down', { body: { ms: 150 } });
  await assert.rejects(config());
  await new Promise(resolve => {
    setTimeout(resolve, 200);
  });
  assert.equal((await config()).status, 200);
});

test('requests are remembered without their secrets', async () => {
  await s.api('POST', '/auth/login', { body: { username: 'demo', password: 'palvora1' } });
  const { requests } = (await s.test('GET', '/requests')).body;
  assert.deepEqual(
    requests.map(one => [one.method, one.path, one.body]),
    [['POST', '/auth/login', { username: 'demo', password: '<hidden>' }]],
  );
});

test('sign-ins outlive a restart with the same secret', async () => {
  const first = await open({ secret: 'kept' });
  const { accessToken } = await first.session('demo');
  await first.close();
  const second = await open({ secret: 'kept' });
  assert.equal((await second.api('GET', '/users/profile', { token: accessToken })).status, 200);
  await second.close();
});

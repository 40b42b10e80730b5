import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { open } from '../client.js';
import { paths } from '../paths.js';

let s;
let token;
let values;
before(async () => {
  s = await open();
  token = (await s.session('admin')).accessToken;
  const demo = (await s.session('demo')).accessToken;
  const { meetings } = (await s.api('GET', '/meetings/previous-sessions', { token: demo })).body;
  const { recordings } = (
    await s.api('GET', `/meetings/${meetings[0].meetingUuid}/livekit/recording`, { token: demo })
  ).body;
  values = {
    id: meetings[0].meetingUuid, sessionId: meetings[0].sessionId, recordingId: recordings[0].id,
    userId: meetings[0].hostUserId,
  };
});
after(() => s.close());

// What no other test calls still has to answer, and to refuse in words.
test('every route answers', async () => {
  for (const route of paths) {
    await s.test('POST', '/reset');
    const [method, pattern] = route.split(' ');
    const path = pattern.replace(/\{(\w+)\}/g, (_, name) => values[name] ?? 'none');
    const reply = await s.api(method, path, { token, ...(method !== 'GET' && { body: {} }) });
    assert.ok(reply.status < 500, `${route}: ${reply.text}`);
    assert.notEqual(reply.body?.message, 'There is no such address', route);
    if (reply.status >= 400) assert.equal(typeof reply.body.message, 'string', route);
  }
});

import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { open } from '../client.js';
import { readFrames, writeFrame } from '../stomp.js';

let s;
let live;
let inesId;
before(async () => {
  s = await open();
  const { accessToken } = await s.session('demo');
  const { meetings } = (
    await s.api('GET', '/meetings/participant/my-meetings', { token: accessToken })
  ).body;
  live = meetings.find(meeting => meeting.meetingStatus === 'STARTED').meetingUuid;
  inesId = `u:${(await s.session('ines')).user.id}`;
});
after(() => s.close());

async function connect(user) {
  const peer = s.channel({ Authorization: `Bearer ${(await s.session(user)).accessToken}` });
  assert.equal((await peer.next()).command, 'CONNECTED');
  return peer;
}

async function subscribe(peer, id, destination) {
  peer.send('SUBSCRIBE', { id, destination, receipt: id });
  assert.equal((await peer.next()).headers['receipt-id'], id);
}

test('a message that is sent twice is stored once, and its sender hears of it again', async () => {
  const demo = await connect('demo');
  await subscribe(demo, 'own', `/user/queue/meeting/${live}/chat`);
  const send = () =>
    demo.send(
      'SEND',
      { destination: `/app/meeting/${live}/chat` },
      { content: 'Once', recipientChatId: inesId, clientMessageId: 'twice' },
    );
  const ids = [];
  for (let i = 0; i < 2; i++) {
    send();
    ids.push(JSON.parse((await demo.next()).body).id);
  }
  assert.equal(ids[0], ids[1]);
  demo.close();
});

test('a chat message reaches the group, a private one only its two people', async () => {
  const [demo, ines, farid] = await Promise.all(['demo', 'ines', 'farid'].map(connect));
  for (const peer of [demo, ines, farid]) {
    await subscribe(peer, 'all', `/topic/meeting/${live}/chat`);
    await subscribe(peer, 'own', `/user/queue/meeting/${live}/chat`);
  }
  demo.send(
    'SEND',
    { destination: `/app/meeting/${live}/chat` },
    { content: 'Only you', recipientChatId: inesId, clientMessageId: 'c1' },
  );
  demo.send(
    'SEND',
    { destination: `/app/meeting/${live}/chat` },
    { content: 'Everybody', clientMessageId: 'c2' },
  );
  const texts = async (peer, count) => {
    const frames = [];
    while (frames.length < count) frames.push(await peer.next());
    return frames.map(frame => [frame.headers.subscription, JSON.parse(frame.body).content]);
  };
  const both = [
    ['own', 'Only you'],
    ['all', 'Everybody'],
  ];
  assert.deepEqual(await texts(demo, 2), both);
  assert.deepEqual(await texts(ines, 2), both);
  assert.deepEqual(await texts(farid, 1), [['all', 'Everybody']]);

  ines.send('UNSUBSCRIBE', { id: 'all', receipt: 'r' });
  await ines.next();
  await subscribe(farid, 'hands', `/topic/meeting/${live}/participants`);
  demo.send(
    'SEND',
    { destination: `/app/meeting/${live}/participant/hand-raise` },
    { eventType: 'HAND_RAISED', participantId: '2-x' },
  );
  const { eventType, participantId } = JSON.parse((await farid.next()).body);
  assert.deepEqual([eventType, participantId], ['HAND_RAISED', '2-x']);
  await s.test('POST', '/push', {
    body: { destination: `/topic/meeting/${live}/chat`, body: { content: 'Pushed' } },
  });
  assert.deepEqual(await texts(farid, 1), [['all', 'Pushed']]);
  ines.send('DISCONNECT', { receipt: 'bye' });
  assert.equal((await ines.next()).headers['receipt-id'], 'bye');
  assert.equal((await ines.next()).command, 'CLOSED');
  [demo, farid].forEach(peer => peer.close());
});

test('strangers are turned away', async () => {
  const forged = s.channel({ Authorization: 'Bearer a.b.c' });
  assert.match((await forged.next()).headers.message, /Unauthorized/);
  assert.equal((await forged.next()).command, 'CLOSED');
  const ines = await connect('ines');
  ines.send('SUBSCRIBE', { id: '1', destination: '/topic/user/1/session', receipt: 'r1' });
  const refusal = await ines.next();
  assert.match(refusal.headers.message, /Access denied/);
  assert.equal(refusal.headers['receipt-id'], 'r1');
});

test('an answer keeps what it quotes, also when that is deleted', async () => {
  const demo = await connect('demo');
  await subscribe(demo, 'all', `/topic/meeting/${live}/chat`);
  const tell = async (action, body) => {
    demo.send('SEND', { destination: `/app/meeting/${live}/chat${action}` }, body);
    return JSON.parse((await demo.next()).body);
  };
  const { id } = await tell('', { content: 'Oops', clientMessageId: 'oops' });
  await tell('', { content: 'What?', clientMessageId: 'what', replyToId: id });
  assert.equal((await tell('/delete', { messageId: id })).deleted, true);
  const { accessToken: token } = await s.session('demo');
  const { messages } = (await s.api('GET', `/meetings/${live}/chat`, { token })).body;
  assert.deepEqual(
    messages.slice(-2).map(one => one.replyTo?.content ?? one.content ?? ''), ['', 'Oops'],
  );
  demo.close();
});

test('a long frame comes in pieces, and too long a one ends the line', async () => {
  const demo = await connect('demo');
  await subscribe(demo, 'all', `/topic/meeting/${live}/chat`);
  const write = length =>
    demo.send(
      'SEND',
      { destination: `/app/meeting/${live}/chat` },
      { content: 'x'.repeat(length), clientMessageId: `long-${length}` },
    );
  write(40000);
  assert.equal(JSON.parse((await demo.next()).body).content.length, 40000);
  write(66000);
  assert.match((await demo.next()).headers.message, /too long/);
  assert.equal((await demo.next()).command, 'CLOSED');
});

test('a ring reaches the invitee and its answer the host', async () => {
  const [admin, yuki] = await Promise.all(['admin', 'demo'].map(connect));
  await subscribe(admin, 'status', '/user/queue/ring-status');
  await subscribe(yuki, 'ring', '/user/queue/ring');
  const host = (await s.session('admin')).accessToken;
  const invitee = await s.session('demo');
  await s.api('POST', `/meetings/${live}/ring`, {
    token: host, body: { targets: [`u:${invitee.user.id}`] },
  });
  const { ringId, callerName } = JSON.parse((await yuki.next()).body);
  assert.equal(callerName, 'Tomas Okoro');
  assert.equal(JSON.parse((await admin.next()).body).state, 'RINGING');
  const accepted = await s.api('POST', `/meetings/rings/${ringId}/accept`, {
    token: invitee.accessToken,
  });
  assert.equal(accepted.status, 200);
  assert.equal(JSON.parse((await admin.next()).body).state, 'ACCEPTED');
  [admin, yuki].forEach(peer => peer.close());
});

test('frames survive escaping, null bytes in bodies and sharing a message', () => {
  const headers = { destination: 'a:b\\c\nd', 'content-length': '3' };
  const text = `\n${writeFrame('SEND', headers, 'x\0y')}\n\n${writeFrame('ACK')}`;
  assert.deepEqual(
    readFrames(Buffer.from(text)).map(frame => [
      frame.command, frame.headers.destination, frame.body,
    ]),
    [
      ['SEND', headers.destination, 'x\0y'],
      ['ACK', undefined, ''],
    ],
  );
  for (const broken of ['SEND\n\nno end', 'SEND\nheader\n\n\0', 'SEND\na:\\t\n\n\0', 'SEND']) {
    assert.throws(() => readFrames(Buffer.from(broken)), Error, broken);
  }
});

test('those who lead the meeting open the whiteboard, and it only goes forward', async () => {
  const [host, ines] = await Promise.all(['admin', 'ines'].map(connect));
  await subscribe(ines, 'board', `/topic/meeting/${live}`);
  const send = (peer, session) =>
    peer.send(
      'SEND',
      { destination: `/app/meeting/${live}/whiteboard` },
      { type: 'WHITEBOARD', session },
    );
  const told = async () => JSON.parse((await ines.next()).body).session;
  const { accessToken: token } = await s.session('ines');
  const liveCopy = () => s.api('GET', `/meetings/${live}/whiteboards/b1/live`, { token });
  const board = { boardUuid: 'b1', state: 'open', epoch: 2, allowAllDraw: true, openedAtMs: 5 };

  // Of both nothing is told.
  send(ines, board);
  ines.send('SEND', { destination: `/app/meeting/${live}/whiteboard/sync` }, {});
  send(host, board);
  const opened = await told();
  assert.deepEqual({ ...opened, openedByChatId: undefined }, { ...board, openedByChatId: undefined });
  send(host, { ...board, epoch: 1 });
  assert.equal((await told()).epoch, 2);
  assert.equal((await liveCopy()).status, 200);
  send(host, { boardUuid: '', state: 'closed' });
  assert.equal((await told()).state, 'closed');
  assert.equal((await liveCopy()).status, 404);

  send(host, board);
  assert.equal((await told()).state, 'open');
  const { accessToken } = await s.session('admin');
  await s.api('POST', `/meetings/${live}/end`, { token: accessToken });
  assert.equal((await liveCopy()).status, 200, 'whoever leaves it open finds it again');
  [host, ines].forEach(peer => peer.close());
});

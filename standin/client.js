// A small client for tests and scripts.
import WebSocket from 'ws';
import { startService } from './service.js';
import { readFrames, writeFrame } from './stomp.js';

export async function open(options = {}) {
  const printed = [];
  const service = await startService({
    media: false, print: text => printed.push(text), ...options,
  });
  const { api, test, web, ws } = service.addresses;
  const call =
    base =>
    async (method, path, { body, token, headers = {} } = {}) => {
      const reply = await fetch(base + path, {
        method,
        redirect: 'manual',
        headers: {
          ...(body && { 'content-type': 'application/json' }),
          ...(token && { authorization: `Bearer ${token}` }), ...headers,
        },
        ...(body && { body: JSON.stringify(body) }),
      });
      const text = await reply.text();
      return {
        status: reply.status, headers: reply.headers, text,
        body: text && /json/.test(reply.headers.get('content-type')) ? JSON.parse(text) : null,
      };
    };
  const session = async user => (await call(test)('POST', '/session', { body: { user } })).body;
  return {
    ...service, printed, api: call(api), test: call(test), web: call(web), session,
    channel: headers => channel(ws, headers),
  };
}

// A STOMP conversation: send frames, and take what arrives in order, each message once.
export function channel(address, headers) {
  const socket = new WebSocket(address, ['v12.stomp']);
  const waiting = [];
  const arrived = [];
  const known = new Set();
  const arrive = frame => {
    const { 'message-id': number, subscription } = frame.headers ?? {};
    const mark = `${subscription} ${number}`;
    if (number && known.has(mark)) return;
    known.add(mark);
    if (waiting.length) waiting.shift()(frame);
    else arrived.push(frame);
  };
  socket.on('message', data => readFrames(Buffer.from(data)).forEach(arrive));
  socket.on('error', () => {});
  socket.on('close', () => arrive({ command: 'CLOSED' }));
  socket.on('open', () =>
    socket.send(
      writeFrame('CONNECT', { 'accept-version': '1.2', 'heart-beat': '0,0', ...headers }),
    ),
  );
  return {
    send: (command, more, body) => {
      const frame = Buffer.from(writeFrame(command, more, body && JSON.stringify(body)));
      for (let at = 0; at < frame.length; at += 8192) socket.send(frame.subarray(at, at + 8192));
    },
    next: () =>
      arrived.length
        ? Promise.resolve(arrived.shift())
        : new Promise(resolve => {
            waiting.push(resolve);
          }),
    close: () => socket.terminate(),
  };
}

// STOMP 1.2 frames and one server-side conversation over a WebSocket.

const escapes = { '\\': '\\\\', '\n': '\\n', '\r': '\\r', ':': '\\c' };
const unescapes = { '\\\\': '\\', '\\n': '\n', '\\r': '\r', '\\c': ':' };
const isPlain = command => command === 'CONNECT' || command === 'CONNECTED';

export function writeFrame(command, headers = {}, body = '') {
  const text = value =>
    isPlain(command) ? String(value) : String(value).replace(/[\\\n\r:]/g, c => escapes[c]);
  const all = body ? { ...headers, 'content-length': Buffer.byteLength(body) } : headers;
  const lines = Object.entries(all).map(([name, value]) => `${text(name)}:${text(value)}`);
  return `${[command, ...lines].join('\n')}\n\n${body}\0`;
}

// Every frame of a message; line feeds between frames are heart-beats. Throws on a malformed frame.
export function readFrames(bytes) {
  const { frames, rest } = readBegun(bytes);
  if (rest.length) throw new Error('A frame does not end with a null byte');
  return frames;
}

// The same where the last frame may go on in the next message: `rest` is its beginning.
function readBegun(bytes) {
  const frames = [];
  let at = 0;
  for (;;) {
    while (bytes[at] === 10 || bytes[at] === 13) at++;
    const rest = bytes.subarray(at);
    if (!rest.includes(0)) return { frames, rest };
    const blank = /\r?\n\r?\n/.exec(bytes.toString('latin1', at));
    if (!blank) throw new Error('A frame has no end of headers');
    const [command, ...lines] = bytes.toString('utf8', at, at + blank.index).split(/\r?\n/);
    const headers = {};
    for (const line of lines) {
      const colon = line.indexOf(':');
      if (colon < 1) throw new Error('A header has no colon');
      const text = value =>
        isPlain(command)
          ? value
          : value.replace(/\\./g, pair => {
              if (!(pair in unescapes)) throw new Error('A header has an unknown escape');
              return unescapes[pair];
            });
      const name = text(line.slice(0, colon));
      if (!(name in headers)) headers[name] = text(line.slice(colon + 1));
    }
    const start = at + blank.index + blank[0].length;
    const length = headers['content-length'];
    const end = length === undefined ? bytes.indexOf(0, start) : start + Number(length);
    if (end < 0 || end >= bytes.length) return { frames, rest };
    if (bytes[end] !== 0) throw new Error('A frame does not end with a null byte');
    frames.push({ command, headers, body: bytes.toString('utf8', start, end) });
    at = end + 1;
  }
}

const beatMs = 10000;
const longestFrame = 64 * 1024;

// `hub` decides: hub.identify(headers) gives who connects or throws, hub.subscribed(peer, destination)
// may throw, hub.received(peer, destination, body) takes a SEND, hub.seen(peer, frame) records a frame.
export class Peer {
  constructor(socket, hub) {
    Object.assign(this, {
      socket, hub, who: null, subscriptions: new Map(), timers: [], heard: Date.now(),
      begun: Buffer.alloc(0),
    });
    socket.on('message', data => this.onData(data));
    socket.on('close', () => this.timers.forEach(clearInterval));
    socket.on('error', () => {});
  }

  onData(data) {
    this.heard = Date.now();
    if (this.failed) return;
    let current;
    try {
      const bytes = Buffer.concat([this.begun, data]);
      if (bytes.length > longestFrame) throw new Error('The frame is too long');
      const { frames, rest } = readBegun(bytes);
      this.begun = rest;
      for (current of frames) this.onFrame(current);
    } catch (error) {
      this.fail(error.message, current?.headers.receipt);
    }
  }

  onFrame(frame) {
    const { command, headers } = frame;
    this.hub.seen(this, frame);
    if (command === 'CONNECT' || command === 'STOMP') return this.connect(headers);
    if (!this.who) throw new Error('The first frame must be CONNECT');
    const act = {
      SUBSCRIBE: () => this.subscribe(headers),
      UNSUBSCRIBE: () => this.subscriptions.delete(headers.id),
      SEND: () => this.hub.received(this, need(headers, 'destination'), frame.body),
      DISCONNECT: () => {}, ACK: () => {}, NACK: () => {}, BEGIN: () => {}, COMMIT: () => {},
      ABORT: () => {},
    }[command];
    if (!act) throw new Error(`Unknown command ${command}`);
    act();
    if (headers.receipt) this.write('RECEIPT', { 'receipt-id': headers.receipt });
    if (command === 'DISCONNECT') this.socket.close();
  }

  connect(headers) {
    const offered = (headers['accept-version'] ?? '1.0').split(',');
    const version = ['1.2', '1.1', '1.0'].find(known => offered.includes(known));
    if (!version) throw new Error('Supported protocol versions are 1.0, 1.1 and 1.2');
    this.who = this.hub.identify(headers);
    const [sends = 0, wants = 0] = (headers['heart-beat'] ?? '0,0').split(',').map(Number);
    this.write('CONNECTED', { version, 'heart-beat': `${beatMs},${beatMs}`, server: 'standin' });
    if (wants)
      this.timers.push(
        setInterval(() => this.silent || this.socket.send('\n'), Math.max(wants, beatMs)),
      );
    if (sends) {
      const limit = 2 * Math.max(sends, beatMs);
      this.timers.push(
        setInterval(() => Date.now() - this.heard > limit && this.socket.terminate(), beatMs),
      );
    }
  }

  subscribe(headers) {
    const id = need(headers, 'id');
    if (this.subscriptions.has(id)) throw new Error(`Subscription ${id} exists already`);
    const destination = need(headers, 'destination');
    this.hub.subscribed(this, destination);
    this.subscriptions.set(id, destination);
  }

  deliver(subscription, destination, body, number) {
    this.write(
      'MESSAGE',
      { subscription, 'message-id': number, destination, 'content-type': 'application/json' },
      body,
    );
  }

  write(command, headers, body) {
    if (this.socket.readyState === 1 && !this.silent)
      this.socket.send(writeFrame(command, headers, body));
  }

  // The reason stands in the header alone, and the frame that is meant is named if it has a name.
  fail(message, receipt) {
    this.failed = true;
    this.write('ERROR', { message, ...(receipt && { 'receipt-id': receipt }) });
    this.socket.close();
  }
}

function need(headers, name) {
  if (!headers[name]) throw new Error(`The header ${name} is missing`);
  return headers[name];
}

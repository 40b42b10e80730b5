// The service: one HTTP server with the REST interface below /api, the realtime channel, a few web pages and
// the /test/ addresses. Loopback only; all state is in memory.
import { createHash, randomBytes, randomUUID } from 'node:crypto';
import http from 'node:http';
import { WebSocketServer } from 'ws';
import { Copy } from './copy.js';
import { takeFault, testRoutes } from './faults.js';
import { consentPage } from './google.js';
import {
  Content, Refusal, escapeHtml, findRoute, page, parseBody, readBody, refuse, send, toJson,
} from './http.js';
import { Hub, readChatToken } from './hub.js';
import { openMedia } from './media.js';
import { findMeeting } from './meetings.js';
import { routes } from './paths.js';
import { chatIdOf, fullName, isAdmin, userOfToken } from './people.js';
import { playerPage } from './player.js';
import { settleOrder } from './routes/plans.js';
import { ring } from './routes/rings.js';
import { emptyWorld, fillWorld } from './seed.js';

const channelPath = '/ws/meetings-native';

class Service {
  constructor({ secret, print }) {
    // A given secret keeps sign-ins valid when the service is started again.
    this.secret = secret ?? randomBytes(32).toString('hex');
    this.print = print;
    this.hub = new Hub(this);
    Object.assign(this, { faults: [], requests: [] });
  }

  reset() {
    for (const one of this.world?.rings.values() ?? []) clearTimeout(one.timer);
    Object.assign(this, {
      world: emptyWorld(), copy: new Copy(), accessSeconds: 3600, refuseChannel: 0, downUntil: 0,
    });
    this.faults.length = this.requests.length = this.hub.frames.length = 0;
    fillWorld(this);
  }

  ring(meeting, userIds, call) {
    ring(this, meeting, userIds, call);
  }

  keepFile(file) {
    const key = `${randomUUID()}/${file.name.replace(/[^\w.-]/g, '_') || 'file'}`;
    this.world.files.set(key, file);
    return key;
  }

  fileUrl(key, download = false) {
    return `${this.addresses.web}/files/${key}${download ? '?download=1' : ''}`;
  }
}

// Who may call: everybody ("open"), a user, an administrator, somebody in the meeting ("room": signed in or with
// the meeting's chat token), or whoever wants to enter it ("visitor").
function identify(app, access, { headers }, meetingId) {
  if (access === 'open') return {};
  const bearer = /^Bearer (.+)$/i.exec(headers.authorization ?? '')?.[1];
  const chatToken = headers['x-chat-token'];
  if (bearer) {
    const user = userOfToken(app, bearer);
    if (access === 'admin' && !isAdmin(user))
      throw refuse(403, 'You do not have permission to perform this action.');
    return { user, me: { chatId: chatIdOf(user), name: fullName(user) } };
  }
  if (access === 'room' && chatToken) {
    const me = readChatToken(app, chatToken);
    if (me.meeting !== findMeeting(app, meetingId)?.uuid)
      throw refuse(403, 'This token belongs to another meeting');
    return { me };
  }
  if (access === 'visitor') return {};
  throw refuse(401, 'Authentication required');
}

async function call(app, table, method, path, request, query, bytes) {
  const route = findRoute(table, method, path);
  if (!route) throw refuse(404, 'There is no such address');
  // Every answer knows who is in the room by now.
  app.media.sync();
  const who = identify(app, route.access, request, route.params.id);
  return route.handler({
    app, query, params: route.params, ...who, ...parseBody(bytes, request.headers['content-type']),
  });
}

// That something was done, the status says already.
const saysNothing = value => value.success === true && Object.keys(value).length === 1;

const asContent = (value, status = 200) =>
  value instanceof Content
    ? value
    : new Content(saysNothing(value) ? '' : toJson(value), 'application/json; charset=utf-8', {
      status,
    });

async function answer(app, request, response) {
  if (Date.now() < app.downUntil) return request.socket.destroy();
  const url = new URL(request.url, 'http://standin');
  const query = Object.fromEntries(url.searchParams);
  const path = url.pathname.replace(/^\/api(?=\/)/, '');
  const isApi = path !== url.pathname;
  let content;
  let fault;
  try {
    const bytes = await readBody(request);
    if (isApi) {
      remember(app, request, path, query, bytes);
      fault = takeFault(app, request.method, path);
      if (fault?.delayMs)
        await new Promise(resolve => {
          setTimeout(resolve, fault.delayMs);
        });
      if (fault?.drop) return request.socket.destroy();
    }
    if (fault && ('status' in fault || 'body' in fault || fault.bytes))
      content = faultyContent(fault);
    else if (isApi)
      content = await app.copy.answer(request, async () =>
        asContent(await call(app, routes, request.method, path, request, query, bytes)),
      );
    else if (path.startsWith('/test/'))
      content = asContent(await call(app, testRoutes, request.method, path, request, query, bytes));
    else content = webPage(app, path, query);
  } catch (error) {
    if (!(error instanceof Refusal)) app.print(`[error] ${request.method} ${path}: ${error.stack}`);
    content =
      error instanceof Refusal
        ? asContent(error.body, error.status)
        : asContent({ message: 'Internal error' }, 500);
  }
  if (fault?.cut) return cutOff(response, content);
  if (fault?.slowMs) return trickle(response, content, fault.slowMs);
  return send(request, response, content);
}

function faultyContent({ status = 200, body = '', type = 'application/json', bytes }) {
  const text = bytes
    ? JSON.stringify({ data: 'x'.repeat(bytes) })
    : typeof body === 'string'
      ? body
      : JSON.stringify(body);
  return new Content(text, type, { status });
}

// Promises the whole answer and hangs up half-way.
function cutOff(response, { status, type, bytes }) {
  response.writeHead(status, { 'content-type': type, 'content-length': bytes.length });
  response.write(bytes.subarray(0, bytes.length >> 1), () => response.socket.destroy());
}

// Sends the answer in ten parts over so long.
async function trickle(response, { status, type, bytes }, ms) {
  response.writeHead(status, { 'content-type': type, 'content-length': bytes.length });
  for (let part = 0; part < 10 && !response.destroyed; part++) {
    const at = share => Math.floor((bytes.length * share) / 10);
    response.write(bytes.subarray(at(part), at(part + 1)));
    await new Promise(resolve => {
      setTimeout(resolve, ms / 10);
    });
  }
  response.end();
}

// Requests can be looked at afterwards. Tokens appear as short marks: equal tokens have equal marks.
function remember(app, { method, headers }, path, query, bytes) {
  const mark = token => token && createHash('sha256').update(token).digest('hex').slice(0, 8);
  const hide = (name, value) =>
    /password|token|secret|ticket|^code/i.test(name) && typeof value === 'string'
      ? '<hidden>'
      : value;
  let body = `${bytes.length} bytes`;
  try {
    // Reading a long file as if it were JSON would hold everybody up.
    if (!/^multipart/i.test(headers['content-type'])) body = bytes.length ? JSON.parse(bytes, hide) : null;
  } catch { /* something unreadable */ }
  app.requests.push({
    at: new Date().toISOString(), method, path, query: JSON.parse(JSON.stringify(query), hide),
    body, bearer: mark(headers.authorization), chatToken: mark(headers['x-chat-token']),
  });
  if (app.requests.length > 2000) app.requests.shift();
}

function webPage(app, path, query) {
  const [, area, ...rest] = path.split('/');
  const name = decodeURIComponent(rest.join('/'));
  if (area === 'google') return consentPage(app, query);
  if (area === 'yt_player.html') return playerPage(query);
  if (area === 'files') {
    const file = app.world.files.get(name);
    if (!file) throw refuse(404, 'This file does not exist');
    return new Content(file.bytes, file.type, {
      headers: query.download ? { 'content-disposition': 'attachment' } : {},
    });
  }
  if (area === 'pay') {
    const order = app.world.billing.orders.get(name);
    if (!order) throw refuse(404, 'This order does not exist');
    if (['PAID', 'FAILED', 'CANCELLED'].includes(query.result))
      settleOrder(app, order, query.result);
    return page(`<h1>Payment ${escapeHtml(order.status.toLowerCase())}</h1><p>${order.totalCents / 100} ${order.currency}</p>
      <p><a href="?result=PAID">Pay</a> · <a href="?result=FAILED">Fail</a> · <a href="?result=CANCELLED">Cancel</a></p>`);
  }
  if (area === 'join')
    return page(
      `<h1>${escapeHtml(findMeeting(app, name)?.info.title ?? 'Unknown meeting')}</h1><p>Open this link in Palvora.</p>`,
    );
  return page(
    '<h1>Stand-in meeting service</h1><p>The program talks to <code>/api</code>; see the README for <code>/test/</code>.</p>',
  );
}

function openChannel(app, server) {
  const sockets = new WebSocketServer({
    // Longer frames come in several messages.
    noServer: true, maxPayload: 8 * 1024,
    handleProtocols: offered => [...offered].find(name => /^v1[012]\.stomp$/.test(name)) ?? false,
  });
  server.on('upgrade', (request, socket, head) => {
    if (new URL(request.url, 'http://standin').pathname !== channelPath)
      return socket.end('HTTP/1.1 404 Not Found\r\n\r\n');
    if (app.refuseChannel > 0) {
      app.refuseChannel--;
      return socket.destroy();
    }
    return sockets.handleUpgrade(request, socket, head, opened => app.hub.accept(opened));
  });
}

export async function startService({
  port = 0, mediaPort = 0, secret, media = true, print = text => console.error(text),
} = {}) {
  const app = new Service({ secret, print });
  const server = http.createServer((request, response) => answer(app, request, response));
  // As long as servers in use do: a program cannot rely on being told that its line is gone.
  server.keepAliveTimeout = 65_000;
  server.on('connection', socket => {
    if (Date.now() < app.downUntil) socket.destroy();
  });
  app.endIdleLines = () => server.closeIdleConnections();
  openChannel(app, server);
  await new Promise((resolve, reject) => {
    server.once('error', reject).listen(port, '127.0.0.1', resolve);
  });
  const host = `127.0.0.1:${server.address().port}`;
  const web = `http://${host}`;
  app.addresses = {
    api: `${web}/api`, ws: `ws://${host}${channelPath}`, media: '', web,
    google: `${web}/google/auth`, test: `${web}/test`,
  };
  app.media = await openMedia(app, { port: mediaPort, secret: app.secret, wanted: media });
  app.addresses.media = app.media.url;
  app.reset();
  return {
    addresses: app.addresses,
    async close() {
      for (const one of app.world.rings.values()) clearTimeout(one.timer);
      for (const peer of app.hub.peers) peer.socket.terminate();
      await app.media.close();
      const closed = new Promise(resolve => {
        server.close(resolve);
      });
      server.closeAllConnections?.();
      await closed;
    },
  };
}

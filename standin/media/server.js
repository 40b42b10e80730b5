// A media server on loopback for tests. No bandwidth control, no TURN, no second node.
//
//   const media = await startMedia({ port: 0 });
//   media.url                       'ws://127.0.0.1:port'
//   media.control.token({ room, identity, name, metadata, attributes, grants, ttl })
//   media.control.remove(room, identity)  ...and the other faults below
//   await media.close()
//
// Run by itself it prints one line of JSON with its address; every control is then reachable as
// GET /test/<name>?room=...&identity=...
'use strict';
const crypto = require('crypto');
const http = require('http');
const lk = require('@livekit/protocol');
const { WebSocketServer } = require('ws');
const { controls } = require('./controls');
const { BrokenLine } = require('./network');
const { Peer } = require('./peer');
const { Room } = require('./room');
const { wishesOf } = require('./wishes');

const { DISCONNECT, RECONNECT } = lk.LeaveRequest_Action;

const lineOf = (room, identity) => `${room}/${identity}`;

class MediaServer {
  constructor({ key, secret }) {
    Object.assign(this, { key, secret, rooms: new Map(), brokenLines: new Map() });
    this.http = http.createServer((request, response) => this.answer(request, response));
    this.sockets = new WebSocketServer({ noServer: true });
    this.http.on('upgrade', (request, socket, head) => this.upgrade(request, socket, head));
  }

  // --- Tokens ---

  sign(text) { return crypto.createHmac('sha256', this.secret).update(text).digest('base64url'); }

  token({ room, identity, name = identity, metadata = '', attributes = {}, grants = {}, ttl = 3600 }) {
    const now = Math.floor(Date.now() / 1000);
    const encode = (value) => Buffer.from(JSON.stringify(value)).toString('base64url');
    const body = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode({
      iss: this.key, sub: identity, name, metadata, attributes, nbf: now - 5, exp: now + ttl,
      video: { roomJoin: true, room, canPublish: true, canSubscribe: true, canPublishData: true, ...grants },
    })}`;
    return `${body}.${this.sign(body)}`;
  }

  claimsOf(request) {
    const url = new URL(request.url, 'http://media');
    const bearer = (request.headers.authorization || '').replace(/^Bearer /, '');
    const [header, payload, signature] = (url.searchParams.get('access_token') || bearer).split('.');
    const expected = Buffer.from(this.sign(`${header}.${payload}`));
    const given = Buffer.from(signature || '');
    if (given.length !== expected.length || !crypto.timingSafeEqual(given, expected)) return null;
    const claims = JSON.parse(Buffer.from(payload, 'base64url'));
    const now = Date.now() / 1000;
    if (claims.iss !== this.key || claims.exp < now || claims.nbf > now + 5) return null;
    return claims.video?.roomJoin && claims.video.room && claims.sub ? claims : null;
  }

  // --- HTTP ---

  answer(request, response) {
    const { pathname, searchParams } = new URL(request.url, 'http://media');
    const reply = (status, body) => { response.statusCode = status; response.end(body); };
    if (['/rtc/validate', '/rtc/v1/validate'].includes(pathname)) {
      return this.claimsOf(request) ? reply(200, 'success') : reply(401, 'invalid authorization token');
    }
    const name = pathname.startsWith('/test/') ? pathname.slice('/test/'.length) : '';
    if (!Object.hasOwn(controls, name)) return reply(404, 'no such address');
    try {
      const { room, identity, ...options } = Object.fromEntries(searchParams);
      const result = controls[name].call(this, room, identity, options);
      return reply(200, JSON.stringify(result ?? 'ok'));
    } catch (error) {
      return reply(404, error.message);
    }
  }

  upgrade(request, socket, head) {
    const url = new URL(request.url, 'http://media');
    const claims = this.claimsOf(request);
    const refuse = (status) => socket.end(`HTTP/1.1 ${status}\r\nContent-Length: 0\r\nConnection: close\r\n\r\n`);
    if (!claims) return refuse('401 Unauthorized');
    if (!['/rtc', '/rtc/v1'].includes(url.pathname)) return refuse('404 Not Found');
    if (url.pathname === '/rtc/v1' && this.singleRefusal) return refuse(this.singleRefusal);
    let wishes;
    try { wishes = wishesOf(url); } catch { return refuse('400 Bad Request'); }
    const broken = this.brokenLines.get(lineOf(claims.video.room, claims.sub));
    if (broken) return broken.hold(socket);
    this.sockets.handleUpgrade(request, socket, head, (ws) => this.join(ws, claims, wishes));
  }

  // --- Joining ---

  roomNamed(name) {
    let room = this.rooms.get(name);
    if (!room) this.rooms.set(name, room = new Room(name, this));
    return room;
  }

  join(socket, claims, wishes) {
    const former = this.rooms.get(claims.video.room)?.peers.get(claims.sub);
    let peer = former;
    if (!wishes.resumes) {
      former?.close(lk.DisconnectReason.DUPLICATE_IDENTITY, DISCONNECT);
      peer = this.welcome(socket, claims, wishes);
      if (this.nextRemoval) peer.close(this.nextRemoval, DISCONNECT);
      this.nextRemoval = undefined;
    } else if (former) {  // whatever sid he names
      former.useSocket(socket);
      former.resume();
    } else {
      const value = new lk.LeaveRequest({ reason: lk.DisconnectReason.STATE_MISMATCH, action: RECONNECT, canReconnect: true });
      socket.send(new lk.SignalResponse({ message: { case: 'leave', value } }).toBinary());
      return socket.close();
    }
    for (const [kind, value] of wishes.requests) peer.take(kind, value);
  }

  welcome(socket, claims, wishes) {
    const room = this.roomNamed(claims.video.room);
    const peer = new Peer(room, claims, wishes);
    peer.useSocket(socket);
    room.peers.set(peer.identity, peer);
    peer.send('join', new lk.JoinResponse({
      room: room.info(), participant: peer.info(), otherParticipants: peer.others().map((other) => other.info()),
      serverVersion: '1.13.5', serverInfo: new lk.ServerInfo({ version: '1.13.5', protocol: 17 }),
      subscriberPrimary: !wishes.isSingle, fastPublish: wishes.isSingle, pingTimeout: 15, pingInterval: 5,
      enabledPublishCodecs: ['video/VP8', 'video/VP9', 'video/H264', 'video/AV1', 'audio/opus'].map((mime) => new lk.Codec({ mime })),
    }));
    peer.refreshToken();
    const arrival = new lk.ParticipantUpdate({ participants: [peer.info()] });
    peer.others().forEach((other) => other.send('update', arrival));
    if (wishes.autoSubscribe) peer.others().forEach((other) => other.tracks.forEach((track) => peer.receiving.subscribe(track)));
    peer.receiving.begin();
    return peer;
  }

  cut(room, identity) {
    this.brokenLines.set(lineOf(room, identity), new BrokenLine(this.peer(room, identity)));
  }

  mend(room, identity) {
    this.brokenLines.get(lineOf(room, identity))?.mend();
    this.brokenLines.delete(lineOf(room, identity));
  }

  peer(room, identity) {
    const peer = this.rooms.get(room)?.peers.get(identity);
    if (!peer) throw new Error(`nobody called ${identity} in ${room}`);
    return peer;
  }
}

async function startMedia({ port = 0, host = '127.0.0.1', key = 'devkey', secret = 'devsecret-devsecret-devsecret-00' } = {}) {
  const server = new MediaServer({ key, secret });
  await new Promise((resolve, reject) => {
    server.http.once('error', reject);
    server.http.listen(port, host, resolve);
  });
  const control = Object.fromEntries(Object.entries(controls).map(([name, run]) =>
    [name, (room, identity, options = {}) => run.call(server, room, identity, options)]));
  control.token = (options) => server.token(options);
  const close = async () => {
    for (const room of [...server.rooms.values()]) {
      for (const peer of [...room.peers.values()]) peer.close(lk.DisconnectReason.SERVER_SHUTDOWN, DISCONNECT);
    }
    server.sockets.clients.forEach((socket) => socket.terminate());
    server.http.closeAllConnections?.();
    await new Promise((resolve) => { server.http.close(resolve); });
  };
  return { url: `ws://${host}:${server.http.address().port}`, key, secret, control, close };
}

module.exports = { startMedia };

if (require.main === module) {
  const { MEDIA_KEY: key, MEDIA_SECRET: secret } = process.env;
  startMedia({ port: Number(process.argv[2]) || 0, key, secret }).then(({ url }) => console.log(JSON.stringify({ url })));
}

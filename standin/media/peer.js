// One participant: its signalling socket, its two peer connections, what it sends and receives.
'use strict';
const crypto = require('crypto');
const lk = require('@livekit/protocol');
const W = require('werift');
const { videoCodecs, connectionOptions, isLoopback, loopbackOnly } = require('./codecs');
const { heardOver } = require('./network');
const { Track, Receiver } = require('./track');

const newSid = (prefix) => prefix + crypto.randomBytes(6).toString('hex');
const sourceNames = {
  camera: lk.TrackSource.CAMERA, microphone: lk.TrackSource.MICROPHONE,
  screen_share: lk.TrackSource.SCREEN_SHARE, screen_share_audio: lk.TrackSource.SCREEN_SHARE_AUDIO,
};
const toSources = (names) => (names || []).map((name) => sourceNames[name.toLowerCase()]).filter(Boolean);
const resumeSeconds = 5;

class Peer {
  constructor(room, claims, autoSubscribe) {
    const grants = claims.video;
    Object.assign(this, {
      room, autoSubscribe, identity: claims.sub, name: claims.name || '', metadata: claims.metadata || '',
      attributes: { ...claims.attributes }, sid: newSid('PA_'), joinedAt: Date.now(), version: 0,
      state: lk.ParticipantInfo_State.JOINED, reason: lk.DisconnectReason.UNKNOWN_REASON,
      quality: lk.ConnectionQuality.EXCELLENT,
      tracks: new Map(), announced: new Map(), received: new Map(), speakers: new Map(), offers: 0, waiting: [], leaving: new Set(), work: Promise.resolve(),
    });
    this.permission = new lk.ParticipantPermission({
      canPublish: grants.canPublish !== false, canSubscribe: grants.canSubscribe !== false,
      canPublishData: grants.canPublishData !== false, canPublishSources: toSources(grants.canPublishSources),
    });
    this.openConnections();
  }

  openConnections() {
    this.publisher = new W.RTCPeerConnection(connectionOptions());
    this.subscriber = new W.RTCPeerConnection(connectionOptions());
    this.publisher.onDataChannel.subscribe((channel) =>
      channel.onMessage.subscribe((data) => this.relayData(channel.label, data)));
    this.channels = {
      _reliable: this.subscriber.createDataChannel('_reliable', { ordered: true }),
      _lossy: this.subscriber.createDataChannel('_lossy', { ordered: true, maxRetransmits: 0 }),
    };
    routeByMid(this.publisher);
    for (const [connection, target] of [[this.publisher, 0], [this.subscriber, 1]]) {
      connection.onIceCandidate.subscribe((candidate) => {
        if (!candidate || !isLoopback(candidate.candidate)) return;
        const candidateInit = JSON.stringify(candidate.toJSON ? candidate.toJSON() : candidate);
        this.send('trickle', new lk.TrickleRequest({ target, candidateInit }));
      });
      connection.connectionStateChange.subscribe((state) => {
        if (state !== 'connected' || this.state !== lk.ParticipantInfo_State.JOINED) return;
        this.state = lk.ParticipantInfo_State.ACTIVE;
        this.room.announce([this]);
        this.room.tellQuality([this]);
        this.tellQuality(this.others());
      });
    }
  }

  info() {
    this.version += 1;
    return new lk.ParticipantInfo({
      sid: this.sid, identity: this.identity, name: this.name, metadata: this.metadata,
      attributes: this.attributes, state: this.state, joinedAt: BigInt(Math.floor(this.joinedAt / 1000)),
      tracks: [...this.tracks.values()].map((track) => track.info), version: this.version,
      permission: this.permission, isPublisher: this.tracks.size > 0, disconnectReason: this.reason,
    });
  }

  // How good the network of some people is, as this one is told.
  tellQuality(peers) {
    const updates = peers.map(({ sid, quality }) => new lk.ConnectionQualityInfo({ participantSid: sid, quality, score: 4 }));
    this.send('connectionQuality', new lk.ConnectionQualityUpdate({ updates }));
  }

  get connections() { return [this.publisher, this.subscriber]; }

  others() { return [...this.room.peers.values()].filter((peer) => peer !== this); }

  send(kind, value) {
    if (this.socket?.readyState !== 1) return;
    this.socket.send(new lk.SignalResponse({ message: { case: kind, value } }).toBinary());
  }

  // --- The signalling socket ---

  useSocket(socket) {
    clearTimeout(this.grace);
    const former = this.socket;
    this.socket = socket;
    former?.terminate();
    socket.on('message', (data) => {
      let message;
      try { message = lk.SignalRequest.fromBinary(data).message; } catch { socket.close(); return; }
      this.work = this.work.then(() => this.onSignal(message.case, message.value))
        .catch((error) => this.closed || console.error(`media: ${this.identity} ${message.case}:`, error));
    });
    socket.on('close', () => { if (this.socket === socket && !this.closed) this.awaitReturn(); });
  }

  // Without signalling somebody stays for as long as anything else comes from him.
  awaitReturn(heard = heardOver(this.connections), quietSeconds = 0) {
    if (quietSeconds === resumeSeconds) return this.close(lk.DisconnectReason.SIGNAL_CLOSE);
    this.grace = setTimeout(() => {
      const now = heardOver(this.connections);
      this.awaitReturn(now, now > heard ? 0 : quietSeconds + 1);
    }, 1000);
  }

  // With the rights that hold now: who joins anew after a cut does it with the newest token he has.
  refreshToken() {
    const { identity, name, metadata, attributes, permission: { canPublish, canSubscribe, canPublishData } } = this;
    const canPublishSources = Object.keys(sourceNames)
      .filter((one) => this.permission.canPublishSources.includes(sourceNames[one]));
    const grants = { canPublish, canSubscribe, canPublishData, canPublishSources };
    this.send('refreshToken', this.room.server.token({ room: this.room.name, identity, name, metadata, attributes, grants }));
  }

  async onSignal(kind, value) {
    if (this.closed) return;
    const handler = signals[kind];
    if (handler) await handler.call(this, value);
  }

  // --- Publishing ---

  mayPublish(source) {
    const { canPublish, canPublishSources } = this.permission;
    return canPublish && (!canPublishSources.length || canPublishSources.includes(source));
  }

  // A right that was withdrawn takes its tracks along. Whoever gets it back publishes anew.
  dropForbiddenTracks() {
    for (const track of [...this.tracks.values()]) {
      if (this.mayPublish(track.info.source)) continue;
      this.send('trackUnpublished', new lk.TrackUnpublishedResponse({ trackSid: track.sid }));
      this.withdraw(track);
    }
  }

  announceTrack(request) {
    if (!this.mayPublish(request.source)) {
      this.send('requestResponse', new lk.RequestResponse({
        reason: lk.RequestResponse_Reason.NOT_ALLOWED, message: 'cannot publish',
        request: { case: 'addTrack', value: request },
      }));
      return;
    }
    const isVideo = request.type === lk.TrackType.VIDEO;
    const info = new lk.TrackInfo({
      sid: newSid(isVideo ? 'TR_VC' : 'TR_AM'), type: request.type, name: request.name, muted: request.muted,
      width: request.width, height: request.height, source: request.source, layers: request.layers,
      simulcast: request.layers.length > 1, disableDtx: request.disableDtx, stream: request.stream,
      mimeType: isVideo ? 'video/VP8' : 'audio/opus',
    });
    this.announced.set(request.cid, new Track(this, request.cid, info));
    this.send('trackPublished', new lk.TrackPublishedResponse({ cid: request.cid, track: info }));
  }

  async takeOffer(offer) {
    // The library would give the place of a silent section to a new one and then miss the former.
    this.publisher.getTransceivers().forEach((transceiver) => { transceiver.usedForSender = true; });
    await this.publisher.setRemoteDescription({ type: 'offer', sdp: offer.sdp });
    await this.publisher.setLocalDescription(await this.publisher.createAnswer());
    this.send('answer', new lk.SessionDescription(
      { type: 'answer', sdp: refuseOnlyStopped(offer.sdp, loopbackOnly(this.publisher.localDescription.sdp)), id: offer.id }));
    const sending = sentTracks(offer.sdp);
    for (const { mid, cid, codec } of sending) {
      const track = this.announced.get(cid);
      if (!track) continue;
      this.announced.delete(cid);
      track.info.mid = mid;
      if (track.isVideo) track.info.mimeType = `video/${codec}`;
      track.attach(this.publisher.getTransceivers().find((transceiver) => transceiver.mid === mid));
      this.tracks.set(track.sid, track);
      this.room.announce([this]);
      for (const other of this.others()) if (other.autoSubscribe) other.subscribe(track);
    }
    const live = new Set(sending.map(({ cid }) => cid));
    for (const track of [...this.tracks.values()]) if (!live.has(track.cid)) this.withdraw(track);
  }

  withdraw(track) {
    this.tracks.delete(track.sid);
    this.others().forEach((other) => other.unsubscribe(track.sid));
    this.room.announce([this]);
  }

  // --- Receiving ---

  // What is received changes between negotiations only: an answer is taken for all sections there are.
  whenAnswered(change) {
    if (this.offering) this.waiting.push(change);
    else change();
  }

  subscribe(track) { this.whenAnswered(() => this.addReceiver(track)); }

  unsubscribe(sid) { this.whenAnswered(() => this.removeReceiver(sid)); }

  addReceiver(track) {
    // In one offer with its end a track would go down with it.
    if (this.leaving.has(track.sid)) { this.waiting.push(() => this.addReceiver(track)); return; }
    if (!track.owner.tracks.has(track.sid)) return;
    if (this.received.has(track.sid) || !this.permission.canSubscribe) return;
    const transceiver = this.subscriber.addTransceiver(track.isVideo ? 'video' : 'audio', { direction: 'sendonly' });
    if (track.isVideo) transceiver.codecs = videoCodecs[track.codec] || videoCodecs.VP8;
    const msid = `${track.owner.sid}|${track.sid} ${track.sid}`;
    const receiver = new Receiver(track, transceiver);
    // A track that is received again has a new section: its name may stand in one only.
    Object.defineProperty(transceiver, 'msids',
      { get: () => (this.received.get(track.sid) === receiver ? [msid] : []) });
    this.received.set(track.sid, receiver);
    // The first key frame would be lost on somebody who does not know the track yet.
    this.waiting.push(() => {
      if (this.received.get(track.sid) !== receiver) return;
      track.receivers.set(this.identity, receiver);
      track.requestKeyFrame();
    });
    this.negotiate().catch(() => {});
    track.owner.send('trackSubscribed', new lk.TrackSubscribed({ trackSid: track.sid }));
  }

  removeReceiver(sid) {
    const receiver = this.received.get(sid);
    if (!receiver) return;
    this.received.delete(sid);
    this.leaving.add(sid);
    receiver.track.receivers.delete(this.identity);
    this.subscriber.removeTrack(receiver.transceiver.sender);
    this.negotiate().catch(() => {});
  }

  // One offer for all that changes now.
  async negotiate() {
    if (this.closed || this.offering || this.planned) return;
    this.planned = true;
    await null;
    this.planned = false;
    this.offering = true;
    await this.subscriber.setLocalDescription(await this.subscriber.createOffer());
    this.offers += 1;
    this.send('offer', new lk.SessionDescription(
      { type: 'offer', sdp: loopbackOnly(this.subscriber.localDescription.sdp), id: this.offers }));
  }

  async takeAnswer(answer) {
    await this.subscriber.setRemoteDescription({ type: 'answer', sdp: answer.sdp });
    this.changeWhatWaits();
  }

  changeWhatWaits() {
    this.offering = false;
    this.leaving.clear();
    for (const change of this.waiting.splice(0)) change();
  }

  relayData(label, raw) {
    if (!this.permission.canPublishData || !this.channels[label]) return;
    const packet = lk.DataPacket.fromBinary(raw);
    const sender = { participantIdentity: this.identity, participantSid: this.sid };
    Object.assign(packet, sender);
    if (packet.value.case === 'user') Object.assign(packet.value.value, sender);
    const to = packet.destinationIdentities;
    const receivers = this.others().filter((peer) => !to.length || to.includes(peer.identity));
    receivers.forEach((peer) => peer.sendData(label, packet));
  }

  sendData(label, packet) {
    const channel = this.channels[label];
    if (channel.readyState === 'open') channel.send(Buffer.from(packet.toBinary()));
  }

  // --- The end ---

  resume() {
    this.changeWhatWaits();
    this.send('reconnect', new lk.ReconnectResponse({}));
    this.send('update', new lk.ParticipantUpdate({ participants: [...this.room.peers.values()].map((peer) => peer.info()) }));
    return this.negotiate();
  }

  close(reason, action) {
    if (this.closed) return;
    this.closed = true;
    clearTimeout(this.grace);
    if (action !== undefined) {
      const canReconnect = action === lk.LeaveRequest_Action.RECONNECT;
      this.send('leave', new lk.LeaveRequest({ reason, action, canReconnect }));
    }
    this.state = lk.ParticipantInfo_State.DISCONNECTED;
    this.reason = reason;
    for (const sid of this.tracks.keys()) this.others().forEach((other) => other.unsubscribe(sid));
    for (const { track } of this.received.values()) track.receivers.delete(this.identity);
    this.room.remove(this);
    this.socket?.close();
    for (const connection of this.connections) {
      // Closing a connection leaves the timers of its senders and receivers running.
      for (const { sender, receiver } of connection.getTransceivers()) { sender.stop(); receiver.stop(); }
      connection.close();
    }
  }
}

// What a client can ask for. Everything else is ignored.
const signals = {
  pingReq(ping) {
    this.send('pongResp', new lk.Pong({ lastPingTimestamp: ping.timestamp, timestamp: BigInt(Date.now()) }));
  },
  ping() { this.send('pong', BigInt(Date.now())); },
  async trickle({ target, candidateInit }) {
    const candidate = JSON.parse(candidateInit);
    if (!candidate.candidate) return;
    await (target ? this.subscriber : this.publisher).addIceCandidate(candidate).catch(() => {});
  },
  offer(offer) { return this.takeOffer(offer); },
  answer(answer) { return this.takeAnswer(answer); },
  addTrack(request) { if (!this.room.ignoresTracks) this.announceTrack(request); },
  mute({ sid, muted }) {
    const track = this.tracks.get(sid) || [...this.announced.values()].find((one) => one.sid === sid);
    if (!track) return;
    track.info.muted = muted;
    this.room.announce([this]);
  },
  subscription({ trackSids, participantTracks, subscribe }) {
    for (const sid of [...trackSids, ...participantTracks.flatMap((one) => one.trackSids)]) {
      const track = this.others().map((peer) => peer.tracks.get(sid)).find(Boolean);
      if (subscribe && track) this.subscribe(track);
      if (!subscribe) this.unsubscribe(sid);
    }
  },
  trackSetting(settings) {
    this.whenAnswered(() => {
      for (const sid of settings.trackSids) this.received.get(sid)?.choose(settings);
    });
  },
  updateMetadata({ requestId, metadata, name, attributes }) {
    if (metadata) this.metadata = metadata;
    if (name) this.name = name;
    Object.assign(this.attributes, attributes);
    this.room.announce([this]);
    this.send('requestResponse', new lk.RequestResponse({ requestId, reason: lk.RequestResponse_Reason.OK }));
  },
  leave() { this.close(lk.DisconnectReason.CLIENT_INITIATED); },
};

// The sections of an offer that send something: their mid, the client's track id, the first codec.
function sentTracks(sdp) {
  return sdp.split(/^m=/m).slice(1).filter((section) => /^a=(sendrecv|sendonly)/m.test(section)).map((section) => ({
    mid: /^a=mid:(\S+)/m.exec(section)?.[1],
    cid: /^a=msid:\S+ (\S+)/m.exec(section)?.[1],
    codec: /^a=rtpmap:\d+ (\w+)/m.exec(section)?.[1],
  })).filter(({ cid }) => cid);
}

// The library refuses a section (port 0) as soon as nothing is sent in it, and with it the whole
// bundle. Only what the client itself has stopped may be refused.
function refuseOnlyStopped(offer, answer) {
  const ports = [...offer.matchAll(/^m=\w+ (\d+)/gm)].map(([, port]) => (port === '0' ? 0 : 9));
  return answer.replace(/^m=(\w+) \d+/gm, (_line, kind) => `m=${kind} ${ports.shift()}`);
}

// Layer names repeat from track to track, but the library looks a packet up by them alone: point
// its table at the receiver named by the packet's mid first.
function routeByMid(connection) {
  const router = connection.router;
  const route = router.routeRtp;
  router.routeRtp = (packet) => {
    const id = Object.keys(router.extIdUriMap).find((key) => router.extIdUriMap[key] === W.RTP_EXTENSION_URI.sdesMid);
    const mid = packet.header.extensions.find((extension) => extension.id === Number(id))?.payload.toString();
    const receiver = mid && connection.getTransceivers().find((transceiver) => transceiver.mid === mid)?.receiver;
    if (receiver) Object.keys(receiver.trackByRID).forEach((rid) => { router.ridTable[rid] = receiver; });
    route(packet);
  };
}

module.exports = { Peer, newSid, toSources };

// One participant: his signalling, his rights, what he publishes. What he receives is in lines.js, or for older
// clients, with two connections, in subscriber.js.
'use strict';
const crypto = require('crypto');
const lk = require('@livekit/protocol');
const { isLoopback } = require('./codecs');
const { Lines } = require('./lines');
const { heardOver } = require('./network');
const { Publisher } = require('./publisher');
const { Subscriber } = require('./subscriber');
const { Track } = require('./track');

const newSid = (prefix) => prefix + crypto.randomBytes(6).toString('hex');
const sourceNames = {
  camera: lk.TrackSource.CAMERA, microphone: lk.TrackSource.MICROPHONE,
  screen_share: lk.TrackSource.SCREEN_SHARE, screen_share_audio: lk.TrackSource.SCREEN_SHARE_AUDIO,
};
const toSources = (names) => (names || []).map((name) => sourceNames[name.toLowerCase()]).filter(Boolean);
const patience = { withSignalling: 15, withoutSignalling: 15 };  // seconds

class Peer {
  constructor(room, claims, { autoSubscribe, isSingle }) {
    const grants = claims.video;
    Object.assign(this, {
      room, autoSubscribe, identity: claims.sub, name: claims.name || '', metadata: claims.metadata || '',
      attributes: { ...claims.attributes }, sid: newSid('PA_'), joinedAt: Date.now(), version: 0,
      state: lk.ParticipantInfo_State.JOINED, reason: lk.DisconnectReason.UNKNOWN_REASON,
      quality: lk.ConnectionQuality.EXCELLENT,
      tracks: new Map(), announced: new Map(), speakers: new Map(), work: Promise.resolve(),
      heard: 0, quietSeconds: 0, unsent: [],
    });
    this.permission = new lk.ParticipantPermission({
      canPublish: grants.canPublish !== false, canSubscribe: grants.canSubscribe !== false,
      canPublishData: grants.canPublishData !== false, canPublishSources: toSources(grants.canPublishSources),
    });
    this.publisher = new Publisher(this);
    this.receiving = isSingle ? new Lines(this) : new Subscriber(this);
    this.connections = [...new Set([this.publisher.connection, this.receiving.connection])];
    this.connections.forEach((connection, target) => this.watch(connection, target));
    this.listening = setInterval(() => this.listen(), 1000);
  }

  watch(connection, target) {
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

  others() { return [...this.room.peers.values()].filter((peer) => peer !== this); }

  send(kind, value) {
    if (this.socket?.readyState !== 1) return;
    this.socket.send(new lk.SignalResponse({ message: { case: kind, value } }).toBinary());
  }

  // --- The signalling socket ---

  useSocket(socket) {
    const former = this.socket;
    this.socket = socket;
    former?.terminate();
    socket.on('message', (data, isBinary) => {
      let message;
      try {
        ({ message } = isBinary ? lk.SignalRequest.fromBinary(data) : lk.SignalRequest.fromJsonString(data.toString()));
      } catch { socket.close(); return; }
      this.take(message.case, message.value);
    });
    socket.on('close', () => { this.quietSeconds = 0; });
  }

  // One request after the other.
  take(kind, value) {
    this.work = this.work.then(() => (this.closed ? undefined : signals[kind]?.call(this, value)))
      .catch((error) => this.closed || console.error(`media: ${this.identity} ${kind}:`, error));
  }

  // Called every second. Without signalling somebody stays for as long as anything else comes from him; with it
  // he is told to resume when nothing has come for a while.
  listen() {
    const heard = heardOver(this.connections);
    this.quietSeconds = heard > this.heard ? 0 : this.quietSeconds + 1;
    this.heard = heard;
    if (this.socket.readyState !== 1) {
      if (this.quietSeconds >= patience.withoutSignalling) this.close(lk.DisconnectReason.SIGNAL_CLOSE);
    } else if (this.state === lk.ParticipantInfo_State.ACTIVE && this.quietSeconds >= patience.withSignalling) {
      this.send('leave', new lk.LeaveRequest({ action: lk.LeaveRequest_Action.RESUME }));
      this.socket.terminate();
    }
  }

  resume() {
    this.send('reconnect', new lk.ReconnectResponse({}));
    this.send('update', new lk.ParticipantUpdate({ participants: [...this.room.peers.values()].map((peer) => peer.info()) }));
    this.receiving.resume();
  }

  // --- Rights ---

  mayPublish(source) {
    const { canPublish, canPublishSources } = this.permission;
    return canPublish && (!canPublishSources.length || canPublishSources.includes(source));
  }

  mayReceive(track) { return this.permission.canSubscribe && track.owner.tracks.has(track.sid); }

  // A right that was withdrawn takes its tracks along. Whoever gets it back publishes anew.
  dropForbiddenTracks() {
    for (const track of [...this.tracks.values()]) {
      if (this.mayPublish(track.info.source)) continue;
      this.send('trackUnpublished', new lk.TrackUnpublishedResponse({ trackSid: track.sid }));
      this.withdraw(track);
    }
  }

  // With the rights that hold now: who joins anew after a cut does it with the newest token he has.
  refreshToken() {
    const { identity, name, metadata, attributes, permission: { canPublish, canSubscribe, canPublishData } } = this;
    const canPublishSources = Object.keys(sourceNames)
      .filter((one) => this.permission.canPublishSources.includes(sourceNames[one]));
    const grants = { canPublish, canSubscribe, canPublishData, canPublishSources };
    this.send('refreshToken', this.room.server.token({ room: this.room.name, identity, name, metadata, attributes, grants }));
  }

  // --- Publishing ---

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

  // An announced track arrives.
  publish(cid, codec, line) {
    const track = this.announced.get(cid);
    if (!track) return;
    this.announced.delete(cid);
    track.info.mid = line.mid;
    if (track.isVideo) track.info.mimeType = `video/${codec}`;
    track.attach(line);
    this.tracks.set(track.sid, track);
    this.room.announce([this]);
    for (const other of this.others()) if (other.autoSubscribe) other.receiving.subscribe(track);
  }

  withdraw(track) {
    this.tracks.delete(track.sid);
    this.others().forEach((other) => other.receiving.unsubscribe(track.sid));
    this.room.announce([this]);
  }

  // --- Data ---

  relayData(label, raw) {
    if (!this.permission.canPublishData) return;
    const packet = lk.DataPacket.fromBinary(raw);
    const sender = { participantIdentity: this.identity, participantSid: this.sid };
    Object.assign(packet, sender);
    if (packet.value.case === 'user') Object.assign(packet.value.value, sender);
    const to = packet.destinationIdentities;
    const receivers = this.others().filter((peer) => !to.length || to.includes(peer.identity));
    receivers.forEach((peer) => peer.sendData(label, packet));
  }

  sendData(label, packet) {
    const channel = this.receiving.channels[label];
    if (channel?.readyState === 'open' && !this.unsent.length) channel.send(Buffer.from(packet.toBinary()));
    else if (label === '_reliable') this.sendLater(packet);
  }

  // Somebody who has just come may still be opening his channel.
  sendLater(packet) {
    this.unsent.push(packet);
    if (this.unsent.length > 1) return;
    const look = setInterval(() => {
      const isOpen = this.receiving.channels._reliable?.readyState === 'open';
      if (!isOpen && !this.closed) return;
      clearInterval(look);
      const waiting = this.unsent.splice(0);
      if (isOpen) waiting.forEach((one) => this.sendData('_reliable', one));
    }, 20);
  }

  // --- The end ---

  close(reason, action) {
    if (this.closed) return;
    this.closed = true;
    clearInterval(this.listening);
    if (action !== undefined) {
      const canReconnect = action === lk.LeaveRequest_Action.RECONNECT;
      this.send('leave', new lk.LeaveRequest({ reason, action, canReconnect }));
    }
    this.state = lk.ParticipantInfo_State.DISCONNECTED;
    this.reason = reason;
    for (const sid of this.tracks.keys()) this.others().forEach((other) => other.receiving.unsubscribe(sid));
    for (const { track } of this.receiving.received.values()) track.receivers.delete(this.identity);
    this.receiving.stop();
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
    // Browsers hide their addresses behind names. The packets themselves tell them.
    if (!candidate.candidate || candidate.candidate.includes('.local ')) return;
    await this.connections[target]?.addIceCandidate(candidate).catch(() => {});
  },
  offer(offer) { return this.publisher.takeOffer(offer); },
  answer(answer) { return this.receiving.takeAnswer?.(answer); },
  addTrack(request) {
    if (this.room.heldTracks) this.room.heldTracks.push(() => this.announceTrack(request));
    else if (!this.room.ignoresTracks) this.announceTrack(request);
  },
  mute({ sid, muted }) {
    const track = this.tracks.get(sid) || [...this.announced.values()].find((one) => one.sid === sid);
    if (!track) return;
    track.info.muted = muted;
    this.room.announce([this]);
  },
  subscription({ trackSids, participantTracks, subscribe }) {
    for (const sid of [...trackSids, ...participantTracks.flatMap((one) => one.trackSids)]) {
      const track = this.others().map((peer) => peer.tracks.get(sid)).find(Boolean);
      if (subscribe && track) this.receiving.subscribe(track);
      if (!subscribe) this.receiving.unsubscribe(sid);
    }
  },
  trackSetting(settings) { for (const sid of settings.trackSids) this.receiving.choose(sid, settings); },
  // What a client believes to hold when it has resumed. One that publishes what is gone has to join anew.
  syncState({ subscription, publishTracks }) {
    const known = [...this.tracks.values(), ...this.announced.values()].map(({ sid }) => sid);
    if (publishTracks.some(({ track }) => !known.includes(track?.sid)))
      return this.close(lk.DisconnectReason.STATE_MISMATCH, lk.LeaveRequest_Action.RECONNECT);
    if (subscription) signals.subscription.call(this, subscription);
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

module.exports = { Peer, newSid, toSources };

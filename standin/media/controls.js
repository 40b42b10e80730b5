// Everything a test can do to a room: (room, identity, options), called on the server. Over HTTP all options
// are texts.
'use strict';
const lk = require('@livekit/protocol');
const { toSources } = require('./peer');

const { DISCONNECT, RECONNECT } = lk.LeaveRequest_Action;

const isOn = (value) => value === true || value === '1' || value === 'true';
const listOf = (value) => (typeof value === 'string' ? value.split(',').filter(Boolean) : value || []);

const controls = {
  state() {
    return [...this.rooms.values()].map((room) => ({
      name: room.name, recording: room.recording, heldTracks: room.heldTracks?.length ?? 0,
      peers: [...room.peers.values()].map((peer) => ({
        identity: peer.identity, name: peer.name, connected: peer.socket.readyState === 1,
        receives: [...peer.receiving.received].map(([sid, receiver]) =>
          ({ sid, quality: lk.VideoQuality[receiver.quality], disabled: receiver.disabled, layer: receiver.rid ?? null })),
        tracks: [...peer.tracks.values()].map((track) => ({ ...track.info.toJson(), packets: track.packets })),
      })),
    }));
  },
  token(room, identity, { name, metadata, grants }) {
    return this.token({ room, identity, name, metadata, grants: typeof grants === 'string' ? JSON.parse(grants) : grants });
  },
  remove(room, identity, { reason = lk.DisconnectReason.PARTICIPANT_REMOVED } = {}) {
    this.peer(room, identity).close(Number(reason), DISCONNECT);
  },
  end(room) {
    for (const peer of [...(this.rooms.get(room)?.peers.values() ?? [])]) peer.close(lk.DisconnectReason.ROOM_DELETED, DISCONNECT);
  },
  // Whoever joins next is removed, or finds his room ended, before he is connected.
  removeNext(_room, _identity, { reason }) { this.nextRemoval = Number(reason); },
  drop(room, identity) { this.peer(room, identity).socket.terminate(); },
  // His line is dead, and nobody notices.
  freeze(room, identity) { this.peer(room, identity).socket.pause(); },
  // Neither signalling nor media reach somebody until `mend`.
  cut(room, identity) { this.cut(room, identity); },
  mend(room, identity) { this.mend(room, identity); },
  // Like a busy server: news of this one are told late, when this is called without a name.
  delayNews(name, identity) {
    const room = this.roomNamed(name);
    const { tell } = room.slow ?? {};
    room.slow = identity ? { identity } : undefined;
    tell?.();
  },
  reconnect(room, identity) { this.peer(room, identity).close(lk.DisconnectReason.UNKNOWN_REASON, RECONNECT); },
  // `unheard`: his line breaks just then.
  mute(room, identity, { sid, muted = true, unheard = false } = {}) {
    const peer = this.peer(room, identity);
    if (isOn(unheard)) peer.socket.terminate();
    const track = sid ? peer.tracks.get(sid) : [...peer.tracks.values()][0];
    if (!track) throw new Error('no such track');
    track.info.muted = isOn(muted);
    peer.send('mute', new lk.MuteTrackRequest({ sid: track.sid, muted: track.info.muted }));
    peer.room.announce([peer]);
  },
  // As if somebody knew no codec of a track that he receives.
  refuse(room, identity, { sid }) {
    const peer = this.peer(room, identity);
    const err = lk.SubscriptionError.SE_CODEC_UNSUPPORTED;
    peer.receiving.unsubscribe(sid);
    peer.send('subscriptionResponse', new lk.SubscriptionResponse({ trackSid: sid, err }));
  },
  permission(room, identity, { publish, data, sources } = {}) {
    const peer = this.peer(room, identity);
    if (publish !== undefined) peer.permission.canPublish = isOn(publish);
    if (data !== undefined) peer.permission.canPublishData = isOn(data);
    if (sources !== undefined) peer.permission.canPublishSources = toSources(listOf(sources));
    peer.dropForbiddenTracks();
    peer.room.announce([peer]);
    peer.refreshToken();
  },
  // What anybody wants to publish from now on gets no answer.
  ignoreTracks(room, _identity, { ignored = true } = {}) { this.roomNamed(room).ignoresTracks = isOn(ignored); },
  // What anybody wants to publish from now on is answered later, with `held=0`.
  holdTracks(name, _identity, { held = true } = {}) {
    const room = this.roomNamed(name);
    const waiting = room.heldTracks ?? [];
    room.heldTracks = isOn(held) ? waiting : undefined;
    if (!room.heldTracks) waiting.forEach((publish) => publish());
  },
  // Like an older server, which knows clients with two connections only: the status it answers the others.
  refuseSingle(_room, _identity, { status } = {}) { this.singleRefusal = status; },
  speakers(room, identity, { level = 0.5 } = {}) {
    const peer = this.peer(room, identity);
    peer.room.speakers.pretend(peer, Number(level));
  },
  // poor, good, excellent or lost
  quality(room, identity, { quality }) {
    const peer = this.peer(room, identity);
    peer.quality = lk.ConnectionQuality[quality.toUpperCase()];
    peer.room.tellQuality([peer]);
  },
  rename(room, identity, { name, metadata } = {}) {
    const peer = this.peer(room, identity);
    if (name !== undefined) peer.name = name;
    if (metadata !== undefined) peer.metadata = metadata;
    peer.room.announce([peer]);
    peer.refreshToken();
  },
  recording(room, _identity, { active = true } = {}) {
    const live = this.rooms.get(room);
    if (!live) throw new Error(`no room ${room}`);
    live.recording = isOn(active);
    live.broadcast('roomUpdate', new lk.RoomUpdate({ room: live.info() }));
  },
  data(room, identity, { topic = '', text = '' } = {}) {
    const value = new lk.UserPacket({ topic, payload: Buffer.from(text) });
    this.peer(room, identity).sendData('_reliable', new lk.DataPacket({ value: { case: 'user', value } }));
  },
};

module.exports = { controls };

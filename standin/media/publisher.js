// The connection that a client opens and makes the offers for. Its tracks arrive here, and with a single
// connection those of the others leave here, too.
'use strict';
const lk = require('@livekit/protocol');
const W = require('werift');
const { connectionOptions, loopbackOnly } = require('./codecs');
const { lookForWay } = require('./network');

class Publisher {
  constructor(peer) {
    this.peer = peer;
    this.connection = new W.RTCPeerConnection(connectionOptions());
    this.connection.onDataChannel.subscribe((channel) =>
      channel.onMessage.subscribe((data) => peer.relayData(channel.label, data)));
    routeByMid(this.connection.router, this.connection);
    routeByMedia(this.connection.router);
  }

  async takeOffer({ sdp, id }) {
    const { connection, peer } = this;
    // The library would give the place of a silent section to a new one and then miss the former.
    connection.getTransceivers().forEach((line) => { line.usedForSender = true; });
    await connection.setRemoteDescription({ type: 'offer', sdp });
    for (const line of connection.getTransceivers()) if (line.offerDirection === 'recvonly') repeatInPlace(line);
    peer.receiving.arrange();
    await connection.setLocalDescription(await connection.createAnswer());
    lookForWay(connection);
    peer.send('answer', new lk.SessionDescription({
      type: 'answer', sdp: refuseOnlyStopped(sdp, loopbackOnly(connection.localDescription.sdp)), id,
      midToTrackId: peer.receiving.midToTrackId,
    }));
    peer.receiving.answered();
    const sending = sentTracks(sdp);
    for (const { mid, cid, codec } of sending)
      peer.publish(cid, codec, connection.getTransceivers().find((line) => line.mid === mid));
    const live = new Set(sending.map(({ cid }) => cid));
    for (const track of [...peer.tracks.values()]) if (!live.has(track.cid)) peer.withdraw(track);
  }
}

// What was lost comes again in its own row: the library cannot tell which layer a separate one belongs to.
function repeatInPlace(line) {
  line.codecs = line.codecs.filter(({ name }) => name.toLowerCase() !== 'rtx');
}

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
function routeByMid(router, connection) {
  const route = router.routeRtp;
  router.routeRtp = (packet) => {
    const id = Object.keys(router.extIdUriMap).find((key) => router.extIdUriMap[key] === W.RTP_EXTENSION_URI.sdesMid);
    const mid = packet.header.extensions.find((extension) => extension.id === Number(id))?.payload.toString();
    const receiver = mid && connection.getTransceivers().find((transceiver) => transceiver.mid === mid)?.receiver;
    if (receiver) Object.keys(receiver.trackByRID).forEach((rid) => { router.ridTable[rid] = receiver; });
    route(packet);
  };
}

// A lost picture is reported about a track of somebody else, but under the name of one of the client's own,
// where the library looks first.
function routeByMedia(router) {
  const route = router.routeRtcp;
  router.routeRtcp = (packet) => {
    if (packet.feedback?.mediaSsrc) packet.feedback.senderSsrc = packet.feedback.mediaSsrc;
    route(packet);
  };
}

module.exports = { Publisher };

// What the media server offers, and how its peer connections are set up: loopback only.
'use strict';
const W = require('werift');

const feedback = [['ccm', 'fir'], ['nack'], ['nack', 'pli'], ['goog-remb']]
  .map(([type, parameter]) => ({ type, parameter }));

const video = (name, payloadType, parameters) => new W.RTCRtpCodecParameters(
  { mimeType: `video/${name}`, clockRate: 90000, payloadType, rtcpFeedback: feedback, parameters });
const resend = (payloadType, of) => new W.RTCRtpCodecParameters(
  { mimeType: 'video/rtx', clockRate: 90000, payloadType, parameters: `apt=${of}` });

const videoCodecs = {
  VP8: [video('VP8', 96), resend(97, 96)],
  VP9: [video('VP9', 98, 'profile-id=0'), resend(99, 98)],
  H264: [
    video('H264', 102, 'level-asymmetry-allowed=1;packetization-mode=1;profile-level-id=42e01f'),
    resend(103, 102),
  ],
  AV1: [video('AV1', 45), resend(46, 45)],
};
const opus = new W.RTCRtpCodecParameters({
  mimeType: 'audio/opus', clockRate: 48000, channels: 2, payloadType: 111,
  parameters: 'minptime=10;useinbandfec=1',
});

const loopback = '127.0.0.1';

// Transport-wide congestion control is left out on purpose: the senders' bit rate collapses with it.
const connectionOptions = () => ({
  codecs: { audio: [opus], video: Object.values(videoCodecs).flat() },
  headerExtensions: {
    video: [W.useSdesMid(), W.useSdesRTPStreamId(), W.useAbsSendTime()],
    audio: [W.useSdesMid(), W.useAudioLevelIndication()],
  },
  iceServers: [],
  iceUseIpv6: false,
  bundlePolicy: 'max-bundle',
  iceAdditionalHostAddresses: [loopback],
  iceInterfaceAddresses: { udp4: loopback },
});

// The number under which packets say how loud they are.
const loudnessIn = (extensions) =>
  extensions.find(({ uri }) => uri === W.RTP_EXTENSION_URI.audioLevelIndication)?.id;

const isLoopback = (candidate) => candidate.includes(` ${loopback} `);
const loopbackOnly = (sdp) => sdp.split('\r\n')
  .filter((line) => !line.startsWith('a=candidate:') || isLoopback(line)).join('\r\n');

// Where a VP8 payload has the number of its picture, the number of its base layer and its frame.
function vp8Places(payload) {
  const places = {};
  let at = 1;
  if (payload[0] & 0x80) {
    const extension = payload[at++];
    if (extension & 0x80) { places.picture = at; at += payload[at] & 0x80 ? 2 : 1; }
    if (extension & 0x40) places.base = at++;
    if (extension & 0x30) at += 1;
  }
  return { ...places, frame: at };
}

// The frame's first bit is 0 for a key frame. Other codecs count every packet that starts a frame as
// good enough.
function startsKeyFrame(payload, codec) {
  if (codec !== 'VP8') return true;
  return (payload[0] & 0x1f) === 0x10 && (payload[vp8Places(payload).frame] & 1) === 0;
}

// The pictures of one VP8 stream to a receiver, which is made of several: each of them counts its
// own, and a decoder that finds a number again or a gap waits for ever.
class PictureNumbers {
  constructor() { this.rows = { picture: { mask: 0x7fff }, base: { mask: 0xff } }; }

  // The next payload begins another stream.
  restart() { for (const row of Object.values(this.rows)) row.offset = undefined; }

  // Changes the payload.
  rewrite(payload) {
    const places = vp8Places(payload);
    if (places.picture !== undefined && payload[places.picture] & 0x80) {
      const number = this.next('picture', payload.readUInt16BE(places.picture) & 0x7fff);
      payload.writeUInt16BE(0x8000 | number, places.picture);
    }
    if (places.base !== undefined) payload[places.base] = this.next('base', payload[places.base]);
  }

  next(name, number) {
    const row = this.rows[name];
    row.offset ??= row.newest === undefined ? 0 : row.newest + 1 - number;
    const given = (number + row.offset) & row.mask;
    const ahead = (given - (row.newest ?? given)) & row.mask;
    if (ahead <= row.mask >> 1) row.newest = given;
    return given;
  }
}

module.exports = { videoCodecs, connectionOptions, isLoopback, loopbackOnly, loudnessIn, startsKeyFrame, PictureNumbers };

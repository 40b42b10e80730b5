// What a client asks for when it connects: with one connection in a packed message, with two in the address.
'use strict';
const { gunzipSync } = require('zlib');
const lk = require('@livekit/protocol');

function wishesOf({ pathname, searchParams }) {
  if (pathname === '/rtc')
    return {
      isSingle: false, resumes: searchParams.get('reconnect') === '1', sid: searchParams.get('sid'),
      autoSubscribe: searchParams.get('auto_subscribe') !== '0', requests: [],
    };
  const { compression, joinRequest } = lk.WrappedJoinRequest.fromBinary(Buffer.from(searchParams.get('join_request'), 'base64url'));
  const isPacked = compression === lk.WrappedJoinRequest_Compression.GZIP;
  const wish = lk.JoinRequest.fromBinary(isPacked ? gunzipSync(joinRequest) : joinRequest);
  return {
    isSingle: true, resumes: wish.reconnect, sid: wish.participantSid,
    autoSubscribe: Boolean(wish.connectionSettings?.autoSubscribe),
    // Taken as if they had come as the first messages.
    requests: [
      ...wish.addTrackRequests.map((value) => ['addTrack', value]),
      ['syncState', wish.syncState], ['offer', wish.publisherOffer],
    ].filter(([, value]) => value),
  };
}

module.exports = { wishesOf };

// A running meeting of the stand-in service. Prints where the service, its media server and the
// meeting are.
const folder = process.argv[2];
const { startService } = await import(`${folder}/service.js`);
const { addresses } = await startService();

async function post(address, body, token) {
  const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` };
  const answer = await fetch(address, { method: 'POST', headers, body: JSON.stringify(body) });
  return answer.json();
}

const { accessToken, user } = await post(`${addresses.test}/session`, { user: 'demo' });
await post(`${addresses.api}/meetings/personal/start`, {}, accessToken);
const room = user.personalMeetingId;
const media = addresses.media.replace(/^ws/, 'http');
const token = await (await fetch(`${media}/test/token?room=${room}&identity=receiver`)).json();
console.log(JSON.stringify({ ...addresses, room, token }));

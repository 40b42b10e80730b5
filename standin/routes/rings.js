// Ringing invitees into a running meeting.
import { randomUUID } from 'node:crypto';
import { refuse } from '../http.js';
import { lean } from '../lean.js';
import { chatIdOf, fullName } from '../people.js';
import { isLive, isModerator, needMeeting } from '../meetings.js';

const usualSeconds = 45;

export function ring(
  app, meeting, userIds, { kind, caller = meeting.host, seconds = usualSeconds } = {},
) {
  for (const userId of userIds) {
    const user = app.world.users.get(userId);
    if (!user || reasonNot(app, meeting, user) !== 'RINGABLE') continue;
    const one = { id: randomUUID(), meeting, user, caller, state: 'RINGING' };
    one.timer = setTimeout(() => settle(app, one, 'TIMEOUT'), seconds * 1000).unref();
    app.world.rings.set(one.id, one);
    app.hub.tell(
      chatIdOf(user),
      '/user/queue/ring',
      lean({
        event: 'RING_START', ringId: one.id,
        publicJoinId: meeting.info.seriesPublicId ?? meeting.uuid,
        expiresAt: seconds !== usualSeconds && Date.now() + seconds * 1000,
        meetingTitle: meeting.info.title, callerName: fullName(caller), kind,
      }),
    );
    report(app, one);
  }
}

function report(app, { meeting, user, caller, state }) {
  const status = { event: 'RING_STATUS', canonicalId: chatIdOf(user), state };
  app.hub.tell(chatIdOf(caller), '/user/queue/ring-status', status);
  app.hub.publish(`/topic/meeting/${meeting.uuid}/hosts`, status);
}

function settle(app, one, state) {
  if (one.state !== 'RINGING') return;
  clearTimeout(one.timer);
  one.state = state;
  app.hub.tell(chatIdOf(one.user), '/user/queue/ring', { event: 'RING_CANCEL', ringId: one.id });
  report(app, one);
}

function reasonNot(app, meeting, user) {
  if (user.settings.incomingCallRing === false) return 'OPTED_OUT';
  const rings = [...app.world.rings.values()].filter(
    one => one.meeting === meeting && one.user === user,
  );
  if (rings.some(one => one.state === 'RINGING')) return 'RINGING';
  return rings.length >= 5 ? 'RATE_LIMITED' : 'RINGABLE';
}

function candidates(app, meeting) {
  const present = new Set([...meeting.room.live.values()].map(person => person.chatId));
  return meeting.invitees
    .map(({ userId, participantEmail }) => {
      const user = app.world.users.get(userId);
      if (!user)
        return {
          canonicalId: `e:${participantEmail}`, displayName: participantEmail, reason: 'GUEST',
        };
      const reason = reasonNot(app, meeting, user);
      return lean({
        canonicalId: chatIdOf(user), displayName: fullName(user), ringable: reason === 'RINGABLE',
        reason,
      });
    })
    .filter(one => !present.has(one.canonicalId));
}

function moderated(c) {
  const meeting = needMeeting(c.app, c.params.id);
  if (!isModerator(meeting, c.me.chatId)) throw refuse(403, 'Only the host can ring people.');
  return meeting;
}

function ownRing({ app, user, params }) {
  const found = app.world.rings.get(params.ringId);
  if (found?.user !== user) throw refuse(404, 'This call does not exist');
  return found;
}

export default [
  ['GET', '/meetings/rings/{ringId}', 'user', c => ({ ringing: ownRing(c).state === 'RINGING' })],
  [
    'POST',
    '/meetings/rings/{ringId}/accept',
    'user',
    c => {
      const one = ownRing(c);
      if (one.state !== 'RINGING') throw refuse(409, 'This call is over');
      (one.meeting.answeredRings ??= new Set()).add(c.me.chatId);
      settle(c.app, one, 'ACCEPTED');
      return {};
    },
  ],
  [
    'POST',
    '/meetings/rings/{ringId}/decline',
    'user',
    c => {
      settle(c.app, ownRing(c), c.body.busy ? 'BUSY' : 'DECLINED');
      return { success: true };
    },
  ],
  [
    'GET', '/meetings/{id}/ring/candidates', 'user',
    c => ({ candidates: candidates(c.app, moderated(c)) }),
  ],
  [
    'POST',
    '/meetings/{id}/ring',
    'user',
    c => {
      const meeting = moderated(c);
      if (!isLive(meeting)) throw refuse(409, 'The meeting is not running');
      const able = candidates(c.app, meeting)
        .filter(one => one.ringable)
        .map(one => one.canonicalId);
      const targets = c.body.all ? able : (c.body.targets ?? []).filter(id => able.includes(id));
      if (!targets.length) throw refuse(409, 'Nobody can be rung right now');
      ring(c.app, meeting, targets.map(id => Number(id.slice(2))), { caller: c.user });
      return { success: true };
    },
  ],
];

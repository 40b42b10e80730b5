// Entering a running meeting and what its hosts may do there: the media token with its refusals, the waiting
// room, moderation, co-hosts and recordings.
import { Content, refuse } from '../http.js';
import { signToken } from '../jwt.js';
import { lean } from '../lean.js';
import { mediaKey, publishGrants } from '../media.js';
import {
  finishRecording, fullNameOf, isHost, isLive, isModerator, iso, leave, liveSession, needMeeting,
  nextOccurrence, tellMeeting, tellParticipants, tellWaitingList,
} from '../meetings.js';

const meetingOf = c => needMeeting(c.app, c.params.id);

function moderated(c) {
  const meeting = meetingOf(c);
  if (!isModerator(meeting, c.me?.chatId)) throw refuse(403, 'Only the host can do this.');
  return meeting;
}

// Who asks: a signed-in user, or a guest by the id kept on the device.
function visitor(c, guestId = c.body.guestParticipantId ?? c.query.guestParticipantId) {
  if (c.me) return c.me;
  return { chatId: `g:${guestId ?? 'unknown'}`, name: c.body.participantName || 'Guest' };
}

const identityOf = (meeting, { chatId }) =>
  chatId.startsWith('u:') ? `${chatId.slice(2)}-${meeting.uuid}` : `guest-${chatId.slice(2)}`;

const ends = ({ info }) => info.expiresAt && Date.parse(info.expiresAt) < Date.now();

const maxWrong = 5;

function checkPasscode(meeting, who, passcode) {
  const wrong = meeting.room.wrongPasscodes.get(who.chatId) ?? 0;
  if (wrong >= maxWrong) throw refuse(429, 'Too many incorrect password attempts');
  if (!meeting.info.meetingPassword || passcode === meeting.info.meetingPassword) return;
  if (passcode) meeting.room.wrongPasscodes.set(who.chatId, wrong + 1);
  throw refuse(403, 'Incorrect meeting password');
}

// Why somebody may not enter, in the order in which the service looks. Each rule returns a refusal or nothing.
const refusals = [
  ({ meeting }) =>
    (ends(meeting) || meeting.info.meetingStatus === 'CANCELLED') &&
    refuse(409, 'meeting_link_expired'),
  ({ meeting, who }) =>
    meeting.room.removed.has(who.chatId) && refuse(403, 'removed_from_meeting_by_host'),
  ({ meeting, who }) =>
    meeting.authenticatedOnly &&
    who.chatId.startsWith('g:') &&
    refuse(403, 'authentication_required'),
  ({ meeting }) => meeting.info.meetingStatus === 'ENDED' && refuse(409, 'meeting_ended_by_host'),
  ({ meeting, host }) => {
    const next = nextOccurrence(meeting);
    const closed =
      meeting.info.isRecurringRoom && !isLive(meeting) && !host && next > Date.now() + 15 * 60000;
    return closed && refuse(409, 'not_in_schedule', { nextOccurrence: iso(next) });
  },
  ({ meeting }) =>
    !isLive(meeting) &&
    !meeting.info.joinBeforeHost &&
    refuse(409, 'Meeting is not currently active'),
  ({ meeting, who, host, body }) => {
    if (!host) checkPasscode(meeting, who, body.meetingPassword);
  },
  ({ meeting, who, host }) =>
    meeting.info.waitingRoomEnabled &&
    !host &&
    !meeting.room.admitted.has(who.chatId) &&
    refuse(403, 'waiting_room_required', { waitingRoom: true }),
  ({ person, body }) =>
    person &&
    person.deviceId !== body.deviceId &&
    !body.takeover &&
    refuse(409, 'already_joined', {
      deviceLabel: person.deviceLabel ?? 'unknown', joinedAt: iso(person.joinedAt),
    }),
  ({ meeting, person }) =>
    !person &&
    meeting.room.live.size >= meeting.info.maxParticipants &&
    refuse(402, 'This meeting is full', {
      metricKey: 'meeting.participants.max', limit: meeting.info.maxParticipants,
      requested: meeting.room.live.size + 1,
    }),
];

const tokenSeconds = 6 * 3600;

// What everybody in the media room reads about a person. By which id the chat knows him follows from his
// identity there.
const metadata = (role, avatarUrl) =>
  JSON.stringify(lean({ role: role !== 'participant' && role, avatarUrl }));

function mediaToken({ app, user }, meeting, { identity, name, chatId, role }) {
  const claims = {
    iss: mediaKey, sub: identity, name, nbf: Math.floor(Date.now() / 1000) - 5,
    metadata: metadata(role, user?.profilePictureUrl),
    video: {
      roomJoin: true, room: meeting.uuid, canSubscribe: true, canPublishData: true,
      ...publishGrants(meeting, chatId),
    },
  };
  return signToken(claims, app.media.secret, tokenSeconds);
}

// How long the session may still run, for meetings with a limit.
function timeLeft(meeting) {
  const limit = meeting.info.allowedDurationMinutes;
  const session = liveSession(meeting);
  if (!limit || !session) return {};
  const seconds = Math.round((Date.parse(session.startedAt) - Date.now()) / 1000 + limit * 60);
  return seconds > 0 ? { sessionEndsInSeconds: seconds, sessionEndReason: 'DURATION_EXPIRED' } : {};
}

function giveToken(c) {
  const { app, body } = c;
  const meeting = meetingOf(c);
  const who = visitor(c);
  const { chatId } = who;
  const identity = identityOf(meeting, who);
  const host = isHost(meeting, chatId);
  const facts = { meeting, who, host, body, person: meeting.room.live.get(identity) };
  for (const rule of refusals) {
    const refusal = rule(facts);
    if (refusal) throw refusal;
  }
  const name = body.participantName || who.name;
  const role = host ? 'host' : isModerator(meeting, chatId) ? 'cohost' : 'participant';
  const { deviceId, deviceLabel } = body;
  const person = { identity, name, chatId, deviceId, deviceLabel, role };
  app.media.expect(meeting, person);
  const chatClaims = { use: 'chat', meeting: meeting.uuid, chatId, name };
  return {
    data: {
      accessToken: mediaToken(c, meeting, person), wsUrl: '', roomName: meeting.uuid,
      chatToken: c.me ? '' : signToken(chatClaims, app.secret, tokenSeconds),
      ...lean({ host, ...timeLeft(meeting) }),
    },
  };
}

function readiness(c) {
  const meeting = meetingOf(c);
  const { chatId } = visitor(c);
  const host = isHost(meeting, chatId);
  const rules = [
    ['ENDED', ['ENDED', 'CANCELLED'].includes(meeting.info.meetingStatus) || ends(meeting)],
    ['DENIED', meeting.room.removed.has(chatId)],
    ['SIGN_IN_REQUIRED', meeting.authenticatedOnly && chatId.startsWith('g:')],
    ['NOT_STARTED', !isLive(meeting) && !meeting.info.joinBeforeHost],
    ['READY', host || !meeting.info.waitingRoomEnabled || meeting.room.admitted.has(chatId)],
    ['WAITING', true],
  ];
  return lean({
    canStart: host && meeting.info.meetingStatus === 'SCHEDULED',
    readiness: rules.find(([, holds]) => holds)[0],
  });
}

function wait(c) {
  const meeting = meetingOf(c);
  const { chatId, name } = visitor(c);
  if (meeting.room.admitted.has(chatId)) return { status: 'ADMITTED' };
  meeting.room.waiting.set(
    chatId,
    lean({
      participantKey: chatId, participantName: c.body.participantName || name,
      answeredRing: meeting.answeredRings?.has(chatId),
    }),
  );
  tellWaitingList(c.app, meeting);
  return { status: 'WAITING' };
}

const decide = outcome => c => {
  const meeting = moderated(c);
  const key = c.body.participantKey;
  if (!meeting.room.waiting.delete(key)) throw refuse(404, 'This person is no longer waiting');
  if (outcome === 'PARTICIPANT_ADMITTED') meeting.room.admitted.add(key);
  c.app.hub.publish(`/queue/participant/${key}`, { eventType: outcome, meetingUuid: meeting.uuid });
  tellWaitingList(c.app, meeting);
  return { success: true };
};

function present(c, meeting = moderated(c)) {
  const person = meeting.room.live.get(c.params.identity);
  if (!person) throw refuse(404, 'This participant is not in the meeting');
  return { meeting, person };
}

function mute(c) {
  const { meeting, person } = present(c);
  const { muted = true, kind = 'audio' } = c.body;
  c.app.media.mute(
    meeting.uuid,
    person.identity,
    [kind === 'video' ? 'CAMERA' : 'MICROPHONE'],
    muted,
  );
  // It does not say what is muted: the media room does.
  tellParticipants(
    c.app,
    meeting,
    muted ? 'PARTICIPANT_MUTED' : 'PARTICIPANT_UNMUTED',
    subject(person),
  );
  return { success: true };
}

const subject = person =>
  lean({ liveKitIdentity: person.identity, participantName: person.name });

function rename(c) {
  const meeting = meetingOf(c);
  const own = meeting.room.live.get(c.params.identity)?.chatId === c.me.chatId;
  if (!isModerator(meeting, c.me.chatId) && !(own && meeting.info.allowParticipantRename))
    throw refuse(403, 'The host does not allow renaming');
  const { person } = present(c, meeting);
  if (!c.body.name?.trim()) throw refuse(400, 'A name is needed');
  person.name = c.body.name.trim();
  c.app.media.tell('rename', meeting.uuid, person.identity, { name: person.name });
  tellParticipants(c.app, meeting, 'PARTICIPANT_UPDATED', subject(person));
  return { success: true };
}

function kick(c) {
  const { meeting, person } = present(c);
  if (isHost(meeting, person.chatId)) throw refuse(403, 'The host cannot be removed');
  meeting.room.removed.add(person.chatId);
  c.app.media.tell('remove', meeting.uuid, person.identity);
  tellParticipants(c.app, meeting, 'PARTICIPANT_REMOVED', subject(person));
  leave(c.app, meeting, person.identity);
  return { success: true };
}

function changeRole(c, meeting, chatId, role) {
  for (const person of meeting.room.live.values()) {
    if (person.chatId !== chatId) continue;
    person.role = role;
    c.app.media.tell('rename', meeting.uuid, person.identity, { metadata: metadata(role) });
    tellParticipants(c.app, meeting, 'ROLE_CHANGED', {
      ...subject(person), eventData: { newRole: role.toUpperCase() },
    });
  }
  c.app.media.applyPolicy(meeting);
  return { success: true };
}

// Recordings.

function startRecording(c) {
  const meeting = moderated(c);
  if (!isLive(meeting)) throw refuse(409, 'The meeting is not running');
  if (meeting.recordings.some(one => one.status === 'RECORDING'))
    throw refuse(409, 'This meeting is being recorded already');
  const recording = {
    id: c.app.world.nextId(), sessionId: liveSession(meeting).id,
    name: `${meeting.info.title} recording`, status: 'RECORDING', startedAt: iso(Date.now()),
    available: false,
  };
  meeting.recordings.unshift(recording);
  c.app.media.tell('recording', meeting.uuid, '', { active: true });
  return { recording };
}

function stopRecording(c) {
  const meeting = moderated(c);
  const recording = meeting.recordings.find(one => one.status === 'RECORDING');
  if (!recording) throw refuse(409, 'This meeting is not being recorded');
  finishRecording(recording);
  c.app.media.tell('recording', meeting.uuid, '', { active: false });
  return { success: true };
}

// One that is kept "only here" comes from the service itself.
function recordingView(app, { onlyHere, ...recording }) {
  const key = 'sample.mp4';
  const isOpen = recording.available && !onlyHere;
  return lean({
    ...recording, fileSize: recording.available && app.world.files.get(key).bytes.length,
    playbackUrl: isOpen && app.fileUrl(key), downloadUrl: isOpen && app.fileUrl(key, true),
  });
}

function downloadRecording(c) {
  const recording = meetingOf(c).recordings.find(one => one.id === Number(c.params.recordingId));
  if (!recording?.available) throw refuse(404, 'This recording is not available');
  return new Content(c.app.world.files.get('sample.mp4').bytes, 'video/mp4');
}

const recorderEvent = (type, change) => c => {
  const meeting = meetingOf(c);
  const { livekitIdentity, displayName } = c.body;
  const { permitted, recorders } = meeting.room;
  // Whose permission is taken back while he records still says that he has stopped.
  const may = permitted.has(c.me.chatId) || recorders.has(livekitIdentity);
  if (!isModerator(meeting, c.me.chatId) && !may)
    throw refuse(403, 'The host has not allowed you to record');
  change(recorders, livekitIdentity, displayName);
  tellParticipants(c.app, meeting, type, {
    liveKitIdentity: livekitIdentity,
    participantName: displayName ?? fullNameOf(c.app, meeting, c.me.chatId),
  });
  return { success: true };
};

const permission = permitted => c => {
  const meeting = moderated(c);
  const canonicalId = c.body.targetCanonicalId ?? c.body.canonicalId;
  if (permitted)
    meeting.room.permitted.set(canonicalId, {
      canonicalId, livekitIdentity: c.body.livekitIdentity, displayName: c.body.displayName,
    });
  else meeting.room.permitted.delete(canonicalId);
  tellParticipants(c.app, meeting, 'LOCAL_RECORDING_PERMISSION_CHANGED', {
    eventData: { canonicalId, permitted },
  });
  return { success: true };
};

export default [
  ['POST', '/meetings/{id}/livekit/token', 'visitor', giveToken],
  [
    'POST',
    '/meetings/{id}/livekit/verify-passcode',
    'visitor',
    c => {
      checkPasscode(meetingOf(c), visitor(c), c.body.meetingPassword);
      return { success: true };
    },
  ],
  ['GET', '/meetings/{id}/livekit/join-readiness', 'visitor', readiness],
  [
    'GET',
    '/meetings/{id}/livekit/participants',
    'user',
    c => {
      const meeting = meetingOf(c);
      if (!isLive(meeting)) throw refuse(409, 'The meeting is not running');
      const people = [...meeting.room.live.values()];
      return { roster: people.map(({ identity, name, role }) => lean({ identity, name, role })) };
    },
  ],
  [
    'POST',
    '/meetings/{id}/livekit/participants/mute-all',
    'room',
    c => {
      const meeting = moderated(c);
      tellParticipants(c.app, meeting, 'MUTE_ALL_REQUESTED', {});
      return { success: true };
    },
  ],
  ['POST', '/meetings/{id}/livekit/participants/{identity}/mute', 'room', mute],
  ['POST', '/meetings/{id}/livekit/participants/{identity}/rename', 'room', rename],
  [
    'POST',
    '/meetings/{id}/livekit/participants/{identity}/stop-screen-share',
    'room',
    c => {
      const { meeting, person } = present(c);
      c.app.media.mute(meeting.uuid, person.identity, ['SCREEN_SHARE', 'SCREEN_SHARE_AUDIO'], true);
      return { success: true };
    },
  ],
  ['DELETE', '/meetings/{id}/livekit/participants/{identity}', 'room', kick],
  [
    'GET', '/meetings/{id}/waiting-room', 'room',
    c => ({ waitingParticipants: [...moderated(c).room.waiting.values()] }),
  ],
  ['POST', '/meetings/{id}/waiting-room/request', 'visitor', wait],
  [
    'POST',
    '/meetings/{id}/waiting-room/leave',
    'visitor',
    c => {
      const meeting = meetingOf(c);
      const { chatId } = visitor(c);
      meeting.room.admitted.delete(chatId);
      if (meeting.room.waiting.delete(chatId)) tellWaitingList(c.app, meeting);
      return { success: true };
    },
  ],
  ['POST', '/meetings/{id}/waiting-room/admit', 'room', decide('PARTICIPANT_ADMITTED')],
  ['POST', '/meetings/{id}/waiting-room/deny', 'room', decide('PARTICIPANT_DENIED')],
  [
    'POST',
    '/meetings/{id}/co-hosts',
    'user',
    c => {
      const meeting = moderated(c);
      meeting.room.coHosts.set(c.body.targetCanonicalId, c.body.displayName);
      return changeRole(c, meeting, c.body.targetCanonicalId, 'cohost');
    },
  ],
  [
    'POST',
    '/meetings/{id}/co-hosts/revoke',
    'user',
    c => {
      const meeting = moderated(c);
      meeting.room.coHosts.delete(c.body.canonicalId);
      return changeRole(c, meeting, c.body.canonicalId, 'participant');
    },
  ],
  [
    'GET', '/meetings/{id}/livekit/recording', 'user',
    c => ({ recordings: meetingOf(c).recordings.map(one => recordingView(c.app, one)) }),
  ],
  ['POST', '/meetings/{id}/livekit/recording/start', 'room', startRecording],
  ['POST', '/meetings/{id}/livekit/recording/stop', 'room', stopRecording],
  ['GET', '/meetings/{id}/livekit/recording/{recordingId}/download', 'user', downloadRecording],
  [
    'GET',
    '/meetings/{id}/local-recording',
    'room',
    c => {
      const { recorders, permitted } = meetingOf(c).room;
      return {
        recording: [...recorders].map(([livekitIdentity, displayName]) => ({
          livekitIdentity, displayName,
        })),
        permitted: [...permitted.values()],
      };
    },
  ],
  [
    'POST', '/meetings/{id}/local-recording/start', 'room',
    recorderEvent('LOCAL_RECORDING_STARTED', (all, id, name) => all.set(id, name)),
  ],
  [
    'POST', '/meetings/{id}/local-recording/stop', 'room',
    recorderEvent('LOCAL_RECORDING_STOPPED', (all, id) => all.delete(id)),
  ],
  ['POST', '/meetings/{id}/local-recording/permissions', 'room', permission(true)],
  ['POST', '/meetings/{id}/local-recording/permissions/revoke', 'room', permission(false)],
];

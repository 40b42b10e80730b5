// Meetings and everything that happens in them; the routes and the realtime channel share these rules.
import { randomUUID } from 'node:crypto';
import { allUsers, chatIdOf, fullName, pick } from './people.js';
import { occurrences } from './schedule.js';
import { refuse } from './http.js';
import { lean } from './lean.js';

const minute = 60000;
export const iso = ms => new Date(ms).toISOString();

const freshRoom = () => ({
  live: new Map(), expected: new Map(), waiting: new Map(), admitted: new Set(), removed: new Set(),
  wrongPasscodes: new Map(), coHosts: new Map(), recorders: new Map(), permitted: new Map(),
  whiteboard: null, sharedMedia: null,
});

export function addMeeting(app, host, fields, { invitees = [] } = {}) {
  const id = app.world.nextId();
  const uuid = fields.meetingUuid ?? String(8400000000 + (id % 100000) * 7919);
  const now = iso(Date.now());
  const meeting = {
    uuid,
    host,
    createdAt: now,
    // What the service stores and sends.
    info: {
      id, meetingUuid: uuid, title: 'Meeting', meetingStatus: 'SCHEDULED', maxParticipants: 100,
      allowParticipantRename: true, participantAudioOn: true, participantVideoOn: true,
      participantScreenShareOn: true, chatPermission: 'EVERYONE', scheduledStartTime: now,
      scheduledEndTime: iso(Date.now() + 30 * minute), ...fields,
    },
    invitees: [],
    sessions: [],
    messages: [],
    recordings: [],
    boards: [],
    boardFiles: new Map(),
    room: freshRoom(),
  };
  if (meeting.info.dialInEnabled) meeting.info.dialInPin ??= newPin();
  app.world.meetings.set(uuid, meeting);
  for (const invitee of invitees) invite(app, meeting, invitee);
  return meeting;
}

export const newPin = () => String(Math.floor(1e5 + Math.random() * 9e5));

export function invite(app, meeting, email) {
  const user = allUsers(app).find(known => known.email.toLowerCase() === email.toLowerCase());
  const already = meeting.invitees.some(
    one => one.participantEmail.toLowerCase() === email.toLowerCase(),
  );
  if (already || user === meeting.host) return;
  meeting.invitees.push({
    id: app.world.nextId(), participantEmail: email, participantRole: 'PARTICIPANT',
    invitationStatus: 'INVITED', ...(user && { userId: user.id }),
  });
}

export function inviteeView(app, invitee) {
  const user = app.world.users.get(invitee.userId);
  const { username, firstName, lastName, profilePictureUrl: avatarUrl } = user ?? {};
  return lean({ ...invitee, username, firstName, lastName, avatarUrl });
}

export function findMeeting(app, id) {
  const meeting =
    app.world.meetings.get(id) ??
    [...app.world.meetings.values()].find(
      one => one.info.seriesPublicId === id || one.joinToken === id,
    );
  return meeting?.deleted ? undefined : meeting;
}

export function needMeeting(app, id) {
  const meeting = findMeeting(app, id);
  if (!meeting) throw refuse(404, 'Meeting not found.');
  return meeting;
}

// People are named by chat id in here: "u:" and a user id, or "g:" and a guest id.
export const isHost = (meeting, chatId) => chatId === chatIdOf(meeting.host);
export const isModerator = (meeting, chatId) =>
  isHost(meeting, chatId) || meeting.room.coHosts.has(chatId);
// Who comes back is still one person.
export const attendeeCount = session => new Set(session.attendees.map(one => one.chatId)).size;
export const liveSession = meeting => meeting.sessions.find(session => session.status === 'LIVE');
export const isLive = meeting => meeting.info.meetingStatus === 'STARTED';
export const isStanding = meeting => meeting.info.isPersonal || meeting.info.isRecurringRoom;
export const invited = (meeting, user) =>
  meeting.invitees.some(invitee => invitee.userId === user?.id);

export function nextOccurrence(meeting) {
  const { info } = meeting;
  if (!info.recurrenceUnit || info.noFixedTime) return null;
  const length = Date.parse(info.scheduledEndTime) - Date.parse(info.scheduledStartTime);
  for (const start of occurrences(info)) if (start + length > Date.now()) return start;
  return null;
}

export const linkOf = (app, { info }) =>
  `${app.addresses.web}/join/${info.seriesPublicId ?? info.meetingUuid}`;

// The meeting record as one viewer (a user, or undefined for the public) receives it; that of a session
// tells of this one.
export function meetingView(app, meeting, viewer, session) {
  const { info, host } = meeting;
  const mayKnow = viewer && (viewer === host || invited(meeting, viewer));
  const next = info.isRecurringRoom && nextOccurrence(meeting);
  const over = Date.parse(info.scheduledEndTime) < Date.now();
  const { meetingPassword, dialInPin, ...open } = info;
  return {
    description: '', seriesPublicId: '',
    ...lean({
      ...open,
      ...((info.isPersonal || info.noFixedTime) && {
        scheduledStartTime: null, scheduledEndTime: null,
      }),
      isPasswordProtected: Boolean(meetingPassword),
      actualStartTime: (session ?? liveSession(meeting))?.startedAt,
      dialInPin: mayKnow && dialInPin,
      ...(session && {
        meetingStatus: 'ENDED',
        sessionId: session.id,
        sessionStartedAt: session.startedAt,
        sessionEndedAt: session.endedAt,
        sessionParticipants: attendeeCount(session),
        sessionHasChat: meeting.messages.some(
          message => message.sessionId === session.id && message.messageType === 'CHAT',
        ),
      }),
      hostUserId: host.id,
      hostUsername: host.username,
      hostFirstName: host.firstName,
      hostLastName: host.lastName,
      hasRecording: meeting.recordings.some(
        one => one.available && (!session || one.sessionId === session.id),
      ),
      nextOccurrence: next && iso(next),
      invitedCount: meeting.invitees.length,
      canStart:
        viewer === host &&
        !isLive(meeting) &&
        info.meetingStatus !== 'CANCELLED' &&
        (isStanding(meeting) || !over),
    }),
  };
}

// Events. The meeting topic carries the full form, the participants topic the short one.

export function tellMeeting(app, meeting, type, eventData = {}) {
  app.hub.publish(`/topic/meeting/${meeting.uuid}`, {
    type, eventId: randomUUID(), timestamp: iso(Date.now()),
    data: { meetingUuid: meeting.uuid, eventData },
  });
}

export function tellParticipants(app, meeting, eventType, fields) {
  app.hub.publish(`/topic/meeting/${meeting.uuid}/participants`, {
    type: 'PARTICIPANT_EVENT', eventType, timestamp: iso(Date.now()), ...fields,
  });
}

export function tellWaitingList(app, meeting) {
  app.hub.publish(`/topic/meeting/${meeting.uuid}/hosts`, { eventType: 'WAITING_LIST_UPDATED' });
}

// Running a meeting.

export function startMeeting(app, meeting, at = Date.now()) {
  if (isLive(meeting)) return;
  const { waiting, whiteboard } = meeting.room;
  meeting.room = { ...freshRoom(), waiting, whiteboard };
  meeting.info.meetingStatus = 'STARTED';
  addSession(app, meeting, at);
  tellMeeting(app, meeting, 'MEETING_STARTED');
  addSystemMessage(app, meeting, 'MEETING_STARTED', 'The meeting started');
}

export function addSession(app, meeting, startedAt, endedAt, attendees = []) {
  const session = {
    id: app.world.nextId(), title: meeting.info.title, startedAt: iso(startedAt),
    status: endedAt ? 'ENDED' : 'LIVE', attendees, ...(endedAt && { endedAt: iso(endedAt) }),
  };
  meeting.sessions.unshift(session);
  return session;
}

export function endMeeting(app, meeting, reason) {
  const session = liveSession(meeting);
  if (!session) return;
  const now = iso(Date.now());
  for (const identity of [...meeting.room.live.keys()]) leave(app, meeting, identity);
  meeting.room.waiting.clear();
  Object.assign(session, { status: 'ENDED', endedAt: now });
  for (const recording of meeting.recordings) finishRecording(recording);
  meeting.info.meetingStatus = isStanding(meeting) ? 'SCHEDULED' : 'ENDED';
  addSystemMessage(app, meeting, 'MEETING_ENDED', 'The meeting ended', session.id);
  tellMeeting(app, meeting, 'MEETING_ENDED', reason ? { reason } : {});
  app.media.tell('end', meeting.uuid);
}

export function finishRecording(recording) {
  if (recording.status !== 'RECORDING') return;
  const seconds = Math.max(1, Math.round((Date.now() - Date.parse(recording.startedAt)) / 1000));
  Object.assign(recording, { status: 'COMPLETED', durationSeconds: seconds, available: true });
}

export function enter(app, meeting, person) {
  const known = meeting.room.live.get(person.identity);
  meeting.room.live.set(person.identity, { joinedAt: Date.now(), ...known, ...person });
  if (known) return;
  if (meeting.room.waiting.delete(person.chatId)) tellWaitingList(app, meeting);
  liveSession(meeting)?.attendees.push({ ...person, joinedAt: Date.now() });
  tellParticipants(app, meeting, 'PARTICIPANT_JOINED', {
    participantId: person.identity, participantName: person.name,
  });
}

export function leave(app, meeting, identity) {
  const person = meeting.room.live.get(identity);
  if (!person) return;
  meeting.room.live.delete(identity);
  meeting.room.recorders.delete(identity);
  const visit = liveSession(meeting)?.attendees.findLast(one => one.identity === identity);
  if (visit) visit.leftAt = Date.now();
  tellParticipants(app, meeting, 'PARTICIPANT_LEFT', {
    participantId: identity, participantName: person.name,
  });
}

// Chat.

export function addMessage(app, meeting, fields) {
  const message = {
    id: app.world.nextId(), messageType: 'CHAT', content: '', mentions: [], attachments: [],
    sentAt: iso(Date.now()),
    sessionId: liveSession(meeting)?.id, bookmarkedBy: new Set(), ...fields,
  };
  meeting.messages.push(message);
  return message;
}

function addSystemMessage(app, meeting, eventType, content, sessionId = liveSession(meeting)?.id) {
  const message = addMessage(app, meeting, {
    messageType: 'SYSTEM', eventType, content, sessionId,
  });
  tellChat(app, meeting, message);
}

export function messageView(message, chatId) {
  const { bookmarkedBy, sessionId, ...open } = message;
  return { clientMessageId: '', ...lean({ ...open, bookmarked: bookmarkedBy.has(chatId) }) };
}

export const maySee = (message, chatId) =>
  !message.recipientChatId || message.recipientChatId === chatId || message.senderChatId === chatId;

export function tellChat(app, meeting, message, op) {
  const frame = { ...(op && { op }), ...messageView(message) };
  if (!message.recipientChatId)
    return app.hub.publish(`/topic/meeting/${meeting.uuid}/chat`, frame);
  for (const chatId of new Set([message.senderChatId, message.recipientChatId])) {
    app.hub.tell(chatId, `/user/queue/meeting/${meeting.uuid}/chat`, frame);
  }
}

export const fullNameOf = (app, meeting, chatId) => {
  const user = chatId?.startsWith('u:') && app.world.users.get(Number(chatId.slice(2)));
  return user
    ? fullName(user)
    : ([...meeting.room.live.values()].find(one => one.chatId === chatId)?.name ?? 'Guest');
};

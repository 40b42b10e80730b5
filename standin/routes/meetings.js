// The user's meetings, the personal room, public look-ups, invitees and past sessions.
import { refuse } from '../http.js';
import { lean } from '../lean.js';
import { chatIdOf, isAdmin, pick, publicUser, sendMail } from '../people.js';
import {
  addMeeting, attendeeCount, endMeeting, findMeeting, invite, invited, inviteeView, isHost, isLive,
  isModerator, iso, linkOf, maySee, meetingView, messageView, needMeeting, newPin, startMeeting,
  tellMeeting,
} from '../meetings.js';
import { monthlyPattern, occurrences } from '../schedule.js';
import { randomUUID } from 'node:crypto';
import { isDeepStrictEqual } from 'node:util';

const all = app => [...app.world.meetings.values()].filter(meeting => !meeting.deleted);
const listView = (app, user, meetings) => ({
  meetings: meetings.map(meeting => meetingView(app, meeting, user)),
});
const reply = (c, meeting) => ({ meeting: meetingView(c.app, meeting, c.user) });

export function hosted(c) {
  const meeting = needMeeting(c.app, c.params.id);
  if (!isHost(meeting, c.me.chatId) && !isAdmin(c.user))
    throw refuse(403, 'Only the host can do this.');
  return meeting;
}

const writable = [
  'title', 'description', 'scheduledStartTime', 'scheduledEndTime', 'maxParticipants',
  'meetingPassword', 'waitingRoomEnabled', 'dialInEnabled', 'ringAtStart', 'recordingEnabled',
  'joinBeforeHost', 'muteOnEntry', 'allowParticipantRename', 'autoRecord', 'recordingLocation',
  'participantAudioOn', 'hostVideoOn', 'participantVideoOn', 'participantScreenShareOn',
  'chatPermission', 'calendarType', 'recurrenceUnit', 'recurrenceInterval', 'recurrenceEndDate',
  'recurrenceOccurrences', 'recurrenceDaysOfWeek', 'recurrenceMonthlyMode', 'recurrenceDayOfMonth',
  'recurrenceNth', 'recurrenceNthWeekday', 'noFixedTime', 'hostTzOffsetMinutes', 'hostTimeZone',
];

// To the second, in UTC, without a zone.
const plainTime = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d$/;

function readMeeting(body) {
  const fields = pick(body, writable);
  for (const name of ['scheduledStartTime', 'scheduledEndTime']) {
    if (!(name in fields)) continue;
    const time = plainTime.test(fields[name]) ? Date.parse(`${fields[name]}Z`) : NaN;
    if (Number.isNaN(time)) throw refuse(400, `${name} is not a time`);
    fields[name] = iso(time);
  }
  if (Date.parse(fields.scheduledEndTime) <= Date.parse(fields.scheduledStartTime))
    throw refuse(400, 'The meeting must end after it starts');
  if (Array.isArray(fields.recurrenceDaysOfWeek))
    fields.recurrenceDaysOfWeek = fields.recurrenceDaysOfWeek.join(',');
  if (body.isPasswordProtected === false) fields.meetingPassword = undefined;
  return fields;
}

function createMeeting(c) {
  const { app, user, body } = c;
  const fields = readMeeting(body);
  if (!fields.title?.trim()) throw refuse(400, 'A meeting needs a title');
  if (!body.recurrenceUnit || body.recurringRoom) {
    const room = body.recurringRoom && {
      isRecurringRoom: true, seriesPublicId: String(7300000000 + (app.world.nextId() % 100000) * 7907),
    };
    return reply(c, addMeeting(app, user, { ...fields, ...room }));
  }
  const length = Date.parse(fields.scheduledEndTime) - Date.parse(fields.scheduledStartTime);
  const recurrenceGroupId = randomUUID();
  const series = [...occurrences(fields, 60)].map(start =>
    addMeeting(app, user, {
      ...fields, recurrenceGroupId, scheduledStartTime: iso(start),
      scheduledEndTime: iso(start + length),
    }),
  );
  if (!series.length) throw refuse(400, 'This recurrence has no meetings');
  return reply(c, series[0]);
}

function updateMeeting(c) {
  const meeting = hosted(c);
  const fields = readMeeting(c.body);
  if (c.body.recurrenceEndRule && c.body.recurrenceEndRule !== 'BY_DATE')
    meeting.info.recurrenceEndDate = undefined;
  if (c.body.recurrenceEndRule && c.body.recurrenceEndRule !== 'AFTER_OCCURRENCES')
    meeting.info.recurrenceOccurrences = undefined;
  const before = monthlyPattern(meeting.info);
  Object.assign(meeting.info, fields);
  // Who moves a series to another day does not say what this means for the months.
  const pattern = monthlyPattern(meeting.info);
  if (meeting.info.recurrenceUnit === 'MONTH' && !isDeepStrictEqual(pattern, before))
    Object.assign(meeting.info, pattern, fields);
  if (meeting.info.dialInEnabled) meeting.info.dialInPin ??= newPin();
  c.app.media.applyPolicy(meeting);
  tellMeeting(
    c.app,
    meeting,
    'MEETING_UPDATED',
    pick(meeting.info, ['participantAudioOn', 'participantVideoOn', 'participantScreenShareOn']),
  );
  return reply(c, meeting);
}

function deleteMeeting(c) {
  const meeting = hosted(c);
  if (meeting.info.isPersonal) throw refuse(409, 'The personal room cannot be deleted');
  endMeeting(c.app, meeting);
  meeting.deleted = true;
  return { success: true };
}

function expected(c) {
  const meeting = needMeeting(c.app, c.params.id);
  if (meeting.host !== c.user && !invited(meeting, c.user))
    throw refuse(403, 'You are not invited to this meeting.');
  return meeting;
}

function start(c) {
  const meeting = hosted(c);
  if (meeting.info.meetingStatus === 'CANCELLED') throw refuse(409, 'This meeting was cancelled');
  startMeeting(c.app, meeting);
  if (meeting.info.ringAtStart)
    c.app.ring(meeting, meeting.invitees.map(one => one.userId).filter(Boolean), {
      kind: 'AUTO_START',
    });
  return reply(c, meeting);
}

function previousSessions({ app, user, query }) {
  const chatId = chatIdOf(user);
  const took = (meeting, session) =>
    meeting.host === user || session.attendees.some(one => one.chatId === chatId);
  const found = all(app).flatMap(meeting =>
    meeting.sessions
      .filter(session => session.status === 'ENDED' && took(meeting, session))
      .map(session => ({ meeting, session })),
  );
  found.sort((a, b) => b.session.startedAt.localeCompare(a.session.startedAt));
  return {
    meetings: found
      .slice(0, Number(query.limit) || 50)
      .map(one => meetingView(app, one.meeting, user, one.session)),
  };
}

function changePersonalId(c) {
  const { app, user, body } = c;
  const wanted = String(body.meetingId ?? '').replace(/\s/g, '');
  if (!/^[1-9]\d{15}$/.test(wanted)) throw refuse(400, 'A personal meeting ID has 16 digits');
  if (app.world.meetings.has(wanted) && wanted !== user.personalMeetingId)
    throw refuse(409, 'This meeting ID is already taken');
  const meeting = needMeeting(app, user.personalMeetingId);
  if (isLive(meeting)) throw refuse(409, 'End the running meeting first');
  app.world.meetings.delete(meeting.uuid);
  app.world.meetings.set(wanted, meeting);
  meeting.uuid = meeting.info.meetingUuid = user.personalMeetingId = wanted;
  app.hub.publish(`/topic/user/${user.id}/profile`, { type: 'PROFILE', user: publicUser(user) });
  return reply(c, meeting);
}

function joinability({ app, params }) {
  const meeting = findMeeting(app, params.id);
  const reason = !meeting
    ? app.world.meetings.has(params.id)
      ? 'CANCELLED'
      : 'NOT_FOUND'
    : closedReason(meeting);
  return reason ? { canJoin: false, reason } : { canJoin: true };
}

function closedReason({ info }) {
  if (info.meetingStatus === 'CANCELLED') return 'CANCELLED';
  return info.expiresAt && Date.parse(info.expiresAt) < Date.now() ? 'LINK_EXPIRED' : null;
}

function sendInvitations(c) {
  const meeting = hosted(c);
  const emails = (c.body.emails ?? []).filter(email => /@/.test(email));
  if (!emails.length) throw refuse(400, 'Name at least one email address');
  for (const email of emails) {
    invite(c.app, meeting, email);
    if (c.body.sendImmediately)
      sendMail(
        c.app,
        email,
        `Invitation: ${meeting.info.title}`,
        linkOf(c.app, meeting),
      );
  }
  return {
    success: true,
    message: emails.length === 1 ? 'Invitation sent' : `${emails.length} invitations sent`,
  };
}

function removeInvitee(c) {
  const meeting = hosted(c);
  const at = meeting.invitees.findIndex(one => one.id === Number(c.params.participantId));
  if (at < 0) throw refuse(404, 'This participant is not invited');
  meeting.invitees.splice(at, 1);
  return { success: true };
}

function sessionView(meeting, session) {
  const end = session.endedAt ? Date.parse(session.endedAt) : Date.now();
  return lean({
    ...pick(session, ['id', 'title', 'startedAt', 'endedAt', 'status']),
    durationSeconds: Math.round((end - Date.parse(session.startedAt)) / 1000),
    messageCount: meeting.messages.filter(
      one => one.sessionId === session.id && one.messageType === 'CHAT',
    ).length,
    peakParticipants: session.attendees.length,
    attendeeCount: attendeeCount(session),
  });
}

function messagesOf(c, meeting) {
  const session = Number(c.params.sessionId);
  return meeting.messages.filter(
    one => (!session || one.sessionId === session) && maySee(one, c.me.chatId),
  );
}

export function transcript(c) {
  const meeting = needMeeting(c.app, c.params.id);
  const offset = (Number(c.query.tzOffsetMinutes) || 0) * 60000;
  const lines = messagesOf(c, meeting)
    .filter(one => !one.deleted && (one.messageType === 'CHAT' || c.query.includeEvents === 'true'))
    .map(
      one =>
        `${iso(Date.parse(one.sentAt) + offset)
          .slice(0, 16)
          .replace('T', ' ')}  ${one.senderName ?? '—'}: ${one.content}`,
    );
  return { transcript: lines.join('\n') };
}

export default [
  [
    'GET',
    '/meetings/host/my-meetings',
    'user',
    ({ app, user }) =>
      listView(app, user, all(app).filter(one => one.host === user)),
  ],
  [
    'GET',
    '/meetings/participant/my-meetings',
    'user',
    ({ app, user }) =>
      listView(app, user, all(app).filter(one => invited(one, user))),
  ],
  ['POST', '/meetings', 'user', createMeeting],
  ['GET', '/meetings/previous-sessions', 'user', previousSessions],
  [
    'POST', '/meetings/personal/start', 'user',
    c => start({ ...c, params: { id: c.user.personalMeetingId } }),
  ],
  ['PUT', '/meetings/personal/meeting-id', 'user', changePersonalId],
  ['GET', '/meetings/{id}', 'user', c => reply(c, expected(c))],
  ['PUT', '/meetings/{id}', 'user', updateMeeting],
  ['DELETE', '/meetings/{id}', 'user', deleteMeeting],
  ['POST', '/meetings/{id}/start', 'user', start],
  [
    'POST',
    '/meetings/{id}/end',
    'user',
    c => {
      const meeting = needMeeting(c.app, c.params.id);
      if (!isModerator(meeting, c.me.chatId))
        throw refuse(403, 'Only the host can end this meeting.');
      endMeeting(c.app, meeting);
      return reply(c, meeting);
    },
  ],
  [
    'POST',
    '/meetings/{id}/dial-in-pin/regenerate',
    'user',
    c => {
      const meeting = hosted(c);
      meeting.info.dialInPin = newPin();
      return reply(c, meeting);
    },
  ],
  ['GET', '/meetings/public/{id}', 'open', c => reply(c, needMeeting(c.app, c.params.id))],
  ['GET', '/meetings/public/{id}/joinability', 'open', joinability],
  [
    'GET',
    '/meetings/{id}/participants',
    'user',
    c => ({ participants: expected(c).invitees.map(one => inviteeView(c.app, one)) }),
  ],
  ['DELETE', '/meetings/{id}/participants/{participantId}', 'user', removeInvitee],
  ['POST', '/meetings/{id}/invitations/send', 'user', sendInvitations],
  [
    'GET',
    '/meetings/{id}/sessions',
    'user',
    c => {
      const meeting = needMeeting(c.app, c.params.id);
      return { sessions: meeting.sessions.map(session => sessionView(meeting, session)) };
    },
  ],
  [
    'GET',
    '/meetings/{id}/sessions/{sessionId}/chat',
    'user',
    c => ({
      messages: messagesOf(c, needMeeting(c.app, c.params.id)).map(one =>
        messageView(one, c.me.chatId),
      ),
    }),
  ],
  ['GET', '/meetings/{id}/sessions/{sessionId}/chat/export', 'user', transcript],
  ['GET', '/meetings/{id}/chat/export', 'user', transcript],
];

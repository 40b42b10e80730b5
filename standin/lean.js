// A thrifty service does not send what its readers take for granted.
const usual = {
  maxParticipants: 100, allowParticipantRename: true, recordingLocation: 'CLOUD',
  participantAudioOn: true, hostVideoOn: true, participantVideoOn: true,
  participantScreenShareOn: true, chatPermission: 'EVERYONE', hostTzOffsetMinutes: undefined,
  isActive: true, passwordLoginEnabled: true, provisionedVia: 'DIRECT', role: 'USER',
  messageType: 'CHAT', contentType: 'TEXT', status: 'ENDED',
  meetingReminders: true, incomingCallRing: true, defaultMeetingDurationMinutes: 30,
  waitingRoomScope: 'EVERYONE', size: 10, readiness: 'NOT_STARTED', reason: 'RINGABLE', sessions: 1,
};

export const lean = record =>
  Object.fromEntries(
    Object.entries(record).filter(([name, value]) =>
      name in usual ? value != null && value !== usual[name] : value && value.length !== 0,
    ),
  );

// Chat history, attachments, link previews, and the files of whiteboards and shared videos.
import { Content, refuse } from '../http.js';
import { lean } from '../lean.js';
import {
  fullNameOf, isModerator, iso, liveSession, maySee, messageView, needMeeting, tellChat,
  tellMeeting,
} from '../meetings.js';

const meetingOf = c => needMeeting(c.app, c.params.id);

function needMessage(c, meeting) {
  const message = meeting.messages.find(
    one => one.id === Number(c.params.messageId) && maySee(one, c.me.chatId),
  );
  if (!message) throw refuse(404, 'This message does not exist');
  return message;
}

const longestPage = 500;

// The newest messages, or the first that follow one.
function history(c) {
  const meeting = meetingOf(c);
  const since = Number(c.query.sinceId) || 0;
  const limit = Math.min(Number(c.query.limit) || 200, longestPage);
  const found = meeting.messages.filter(one => one.id > since && maySee(one, c.me.chatId));
  return {
    messages: (since ? found.slice(0, limit) : found.slice(-limit)).map(one =>
      messageView(one, c.me.chatId),
    ),
    readState: [...(meeting.readers?.values() ?? [])],
  };
}

const pin = pinned => c => {
  const meeting = meetingOf(c);
  const message = needMessage(c, meeting);
  const marks = pinned
    ? { pinnedAt: iso(Date.now()), pinnedByName: fullNameOf(c.app, meeting, c.me.chatId) }
    : { pinnedAt: undefined, pinnedByName: undefined };
  tellChat(c.app, meeting, Object.assign(message, marks), pinned ? 'PIN' : 'UNPIN');
  return { success: true };
};

const bookmark = action => c => {
  needMessage(c, meetingOf(c)).bookmarkedBy[action](c.me.chatId);
  return { success: true };
};

function permission(c) {
  const meeting = meetingOf(c);
  if (!isModerator(meeting, c.me.chatId)) throw refuse(403, 'Only the host can do this.');
  if (!['EVERYONE', 'GROUP_ONLY', 'HOSTS_ONLY', 'NO_ONE'].includes(c.body.chatPermission))
    throw refuse(400, 'Not a chat permission');
  meeting.info.chatPermission = c.body.chatPermission;
  tellMeeting(c.app, meeting, 'MEETING_UPDATED', { chatPermission: c.body.chatPermission });
  return { success: true };
}

function upload(c) {
  meetingOf(c);
  const { file } = c.files;
  if (!file?.bytes.length) throw refuse(400, 'No file was sent');
  const key = c.app.keepFile(file);
  return {
    objectKey: key, fileName: file.name, mimeType: file.type, sizeBytes: file.bytes.length,
    url: c.app.fileUrl(key), downloadUrl: c.app.fileUrl(key, true),
  };
}

function attachmentLinks(c) {
  const attachment = meetingOf(c)
    .messages.filter(one => maySee(one, c.me.chatId))
    .flatMap(one => one.attachments)
    .find(one => one.id === Number(c.params.attachmentId));
  if (!attachment) throw refuse(404, 'This attachment does not exist');
  return {
    viewUrl: c.app.fileUrl(attachment.objectKey),
    downloadUrl: c.app.fileUrl(attachment.objectKey, true),
  };
}

// The service never fetches the address: what the preview says is taken from the address itself.
function unfurl(c) {
  let url;
  try {
    url = new URL(c.query.url);
  } catch {
    return { preview: null };
  }
  const title = decodeURIComponent(
    url.pathname.split('/').filter(Boolean).pop() ?? url.hostname,
  ).replace(/[-_]/g, ' ');
  return {
    preview: {
      url: url.href, title, description: `A page on ${url.hostname}`, siteName: url.hostname,
    },
  };
}

// Only an open board has a live copy.
function liveBoard(c) {
  const meeting = meetingOf(c);
  const { boardId } = c.params;
  if (meeting.room.whiteboard?.boardUuid !== boardId)
    throw refuse(404, 'This whiteboard is not open');
  return new Content(meeting.boardFiles.get(boardId)?.json ?? '{}', 'application/json');
}

function saveBoard(c) {
  const meeting = meetingOf(c);
  const { boardId: boardUuid } = c.params;
  const { board, image } = c.files;
  if (!board) throw refuse(400, 'No board was sent');
  let summary = meeting.boards.find(one => one.boardUuid === boardUuid);
  if (!summary) {
    summary = {
      id: c.app.world.nextId(), boardUuid, sessionId: liveSession(meeting)?.id,
      createdAt: iso(Date.now()),
    };
    meeting.boards.unshift(summary);
  }
  meeting.boardFiles.set(boardUuid, { json: board.bytes, png: image?.bytes });
  Object.assign(
    summary,
    { opCount: Number(c.query.opCount) || 0, hasImage: Boolean(image), updatedAt: iso(Date.now()) },
    c.query.title && { title: c.query.title },
  );
  return { success: true };
}

function downloadBoard(c) {
  const meeting = meetingOf(c);
  const summary = meeting.boards.find(one => one.id === Number(c.params.whiteboardId));
  const format = c.query.format === 'json' ? 'json' : 'png';
  const bytes = meeting.boardFiles.get(summary?.boardUuid)?.[format];
  if (!bytes) throw refuse(404, 'This whiteboard is not available');
  return new Content(bytes, format === 'json' ? 'application/json' : 'image/png');
}

export default [
  ['GET', '/meetings/{id}/chat', 'room', history],
  ['POST', '/meetings/{id}/chat/attachments', 'room', upload],
  ['GET', '/meetings/{id}/chat/attachments/{attachmentId}/links', 'room', attachmentLinks],
  ['GET', '/meetings/{id}/chat/unfurl', 'room', unfurl],
  ['PUT', '/meetings/{id}/chat/permission', 'room', permission],
  ['POST', '/meetings/{id}/chat/{messageId}/pin', 'room', pin(true)],
  ['DELETE', '/meetings/{id}/chat/{messageId}/pin', 'room', pin(false)],
  ['POST', '/meetings/{id}/chat/{messageId}/bookmark', 'room', bookmark('add')],
  ['DELETE', '/meetings/{id}/chat/{messageId}/bookmark', 'room', bookmark('delete')],
  ['GET', '/meetings/{id}/whiteboards', 'user', c => ({ whiteboards: meetingOf(c).boards })],
  ['GET', '/meetings/{id}/whiteboards/{boardId}/live', 'room', liveBoard],
  ['POST', '/meetings/{id}/whiteboards/{boardId}/snapshot', 'room', saveBoard],
  ['GET', '/meetings/{id}/whiteboards/{whiteboardId}/download', 'user', downloadBoard],
  ['POST', '/meetings/{id}/shared-media/upload', 'room', upload],
  [
    'GET',
    '/meetings/{id}/shared-media/link',
    'room',
    c => {
      if (!c.app.world.files.has(c.query.key)) throw refuse(404, 'This file does not exist');
      return { url: c.app.fileUrl(c.query.key) };
    },
  ],
];

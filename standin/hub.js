// The realtime channel: who is connected, what reaches whom, and what the application's messages do.
import { Peer } from './stomp.js';
import { chatIdOf, fullName, userOfToken } from './people.js';
import { readToken, isExpired } from './jwt.js';
import { refuse, toJson } from './http.js';
import {
  addMessage, findMeeting, isModerator, iso, maySee, messageView, tellChat, tellParticipants,
} from './meetings.js';

const lateMs = 20;

export class Hub {
  constructor(app) {
    Object.assign(this, { app, peers: new Set(), frames: [], messages: 0 });
  }

  accept(socket) {
    const peer = new Peer(socket, this);
    this.peers.add(peer);
    socket.on('close', () => this.peers.delete(peer));
  }

  identify(headers) {
    const { app } = this;
    const bearer = /^Bearer (.+)$/i.exec(headers.Authorization ?? '')?.[1];
    if (bearer) {
      const user = userOfToken(app, bearer);
      return { user, chatId: chatIdOf(user), name: fullName(user) };
    }
    const chat = headers['X-Chat-Token'] && readChatToken(app, headers['X-Chat-Token']);
    const participant = headers['X-Participant-Id'] ?? '';
    return {
      chatId: chat?.chatId ?? (participant.startsWith('g:') ? participant : undefined),
      name: chat?.name ?? headers['X-Guest-Name'] ?? 'Guest', mayChat: Boolean(chat),
    };
  }

  subscribed(peer, destination) {
    const owner = /^\/topic\/user\/([^/]+)\//.exec(destination)?.[1];
    const key = /^\/queue\/participant\/(u:.+)$/.exec(destination)?.[1];
    const { who } = peer;
    const foreign = (owner && owner !== String(who.user?.id)) || (key && key !== who.chatId);
    if (foreign || (destination.startsWith('/user/') && !who.chatId))
      throw new Error(`Access denied to ${destination}`);
  }

  received(peer, destination, body) {
    const [, id, action] = /^\/app\/meeting\/([^/]+)\/(.+)$/.exec(destination) ?? [];
    const act = actions[action];
    if (!act) throw new Error(`Nothing listens at ${destination}`);
    const meeting = findMeeting(this.app, id);
    const { who } = peer;
    if (meeting && (who.user || who.mayChat)) act(this.app, meeting, who, JSON.parse(body || '{}'));
  }

  seen(peer, frame) {
    this.frames.push({
      at: iso(Date.now()), who: peer.who?.chatId ?? null, ...frame,
      headers: withoutSecrets(frame.headers),
    });
    if (this.frames.length > 2000) this.frames.shift();
  }

  // Everything comes after the answer to what caused it, and twice: nobody may count on another order, or
  // on hearing of something once.
  publish(destination, value, isFor = () => true) {
    const body = typeof value === 'string' ? value : toJson(value);
    const number = ++this.messages;
    this.app.copy.changes();
    setTimeout(() => {
      for (const peer of this.peers)
        for (const [id, own] of peer.subscriptions)
          if (own === destination && isFor(peer.who))
            for (let time = 0; time < 2; time++) peer.deliver(id, own, body, number);
    }, lateMs);
  }

  tell(chatId, queue, value) {
    this.publish(queue, value, who => who?.chatId === chatId);
  }
}

const withoutSecrets = headers =>
  Object.fromEntries(
    Object.entries(headers).map(([name, value]) => [
      name, /authorization|token/i.test(name) ? '<hidden>' : value,
    ]),
  );

export function readChatToken(app, token) {
  const claims = readToken(token, app.secret);
  if (claims?.use !== 'chat' || isExpired(claims))
    throw refuse(401, 'Unauthorized: the chat token is not valid');
  return claims;
}

function chatAllowed(meeting, who, recipient) {
  const rule = meeting.info.chatPermission;
  if (isModerator(meeting, who.chatId) || rule === 'EVERYONE') return true;
  if (rule === 'GROUP_ONLY') return !recipient;
  return rule === 'HOSTS_ONLY' && isModerator(meeting, recipient);
}

function ownMessage(meeting, who, id) {
  return meeting.messages.find(
    message => message.id === id && message.senderChatId === who.chatId && !message.deleted,
  );
}

// Nothing is said of what is not open.
function tellShared(app, meeting, type, session) {
  if (session) app.hub.publish(`/topic/meeting/${meeting.uuid}`, { type, session });
}

// What messages to "/app/meeting/<id>/..." do.
const actions = {
  chat(app, meeting, who, sent) {
    if (!chatAllowed(meeting, who, sent.recipientChatId)) return;
    // Whoever lost the line sends again what arrived the first time.
    const known = meeting.messages.find(
      message =>
        sent.clientMessageId && message.clientMessageId === sent.clientMessageId &&
        message.senderChatId === who.chatId,
    );
    if (known) {
      app.hub.tell(who.chatId, `/user/queue/meeting/${meeting.uuid}/chat`, messageView(known));
      return;
    }
    const original = meeting.messages.find(
      message => message.id === sent.replyToId && maySee(message, who.chatId),
    );
    const content = String(sent.content ?? '');
    const message = addMessage(app, meeting, {
      senderChatId: who.chatId,
      senderName: who.name,
      content,
      contentType: sent.contentType ?? 'TEXT',
      recipientChatId: sent.recipientChatId,
      clientMessageId: sent.clientMessageId,
      mentions: [
        ...new Set(
          [...content.matchAll(/@\[[^\]]*\]\(((?:u:|g:)[^)]+)\)/g)].map(match => match[1]),
        ),
      ],
      attachments: (sent.attachments ?? []).map(one => ({ id: app.world.nextId(), ...one })),
      ...(original && {
        replyTo: {
          id: original.id, senderName: original.senderName, contentType: original.contentType,
          deleted: original.deleted, ...(!original.deleted && { content: original.content }),
        },
      }),
    });
    tellChat(app, meeting, message);
  },

  'chat/edit'(app, meeting, who, { messageId, content }) {
    const message = ownMessage(meeting, who, messageId);
    if (!message || !content) return;
    Object.assign(message, { content, editedAt: iso(Date.now()) });
    tellChat(app, meeting, message, 'EDIT');
  },

  'chat/delete'(app, meeting, who, { messageId }) {
    const message = ownMessage(meeting, who, messageId);
    if (!message) return;
    Object.assign(message, { content: '', attachments: [], mentions: [], deleted: true });
    tellChat(app, meeting, message, 'DELETE');
  },

  'chat/read'(app, meeting, who, { lastReadMessageId }) {
    const readers = (meeting.readers ??= new Map());
    if (lastReadMessageId <= (readers.get(who.chatId)?.lastReadMessageId ?? 0)) return;
    readers.set(who.chatId, { chatId: who.chatId, name: who.name, lastReadMessageId });
    app.hub.publish(`/topic/meeting/${meeting.uuid}/chat`, {
      op: 'RECEIPT', senderChatId: who.chatId, senderName: who.name, lastReadMessageId,
    });
  },

  'participant/hand-raise'(app, meeting, who, { eventType, participantId, participantName }) {
    if (!['HAND_RAISED', 'HAND_LOWERED'].includes(eventType)) return;
    tellParticipants(app, meeting, eventType, { participantId, participantName });
  },

  whiteboard(app, meeting, who, { session }) {
    if (!session || !isModerator(meeting, who.chatId)) return;
    const before = meeting.room.whiteboard;
    const same = before?.boardUuid === session.boardUuid;
    meeting.room.whiteboard = session.state === 'open' ? {
      ...session,
      openedByChatId: same ? before.openedByChatId : who.chatId,
      // Two clears at the same time: the board does not go back.
      epoch: Math.max(session.epoch ?? 0, same ? before.epoch : 0),
    } : null;
    tellShared(app, meeting, 'WHITEBOARD', meeting.room.whiteboard ?? {
      boardUuid: '', state: 'closed', epoch: 0, allowAllDraw: true, openedAtMs: 0,
    });
  },

  'whiteboard/sync'(app, meeting) {
    tellShared(app, meeting, 'WHITEBOARD', meeting.room.whiteboard);
  },

  'shared-media'(app, meeting, who, { session }) {
    if (!session) return;
    // A report of somebody who no longer drives comes too late.
    const driver = session.controllerChatId;
    if (driver && driver !== meeting.room.sharedMedia?.controllerChatId) return;
    meeting.room.sharedMedia =
      session.provider === 'none' ? null : { ...session, controllerChatId: driver ?? who.chatId };
    tellShared(app, meeting, 'SHARED_MEDIA', meeting.room.sharedMedia ?? {
      provider: 'none', sourceId: '', state: 'stopped', positionMs: 0, rate: 1, anchorTsMs: 0,
    });
  },

  'shared-media/sync'(app, meeting) {
    tellShared(app, meeting, 'SHARED_MEDIA', meeting.room.sharedMedia);
  },
};

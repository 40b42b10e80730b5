// What the HTTP side needs: refusals, bodies, forms and matching a path with a table of routes.

export class Refusal extends Error {
  constructor(status, body) {
    super(body.message);
    this.status = status;
    this.body = body;
  }
}

export const refuse = (status, message, more = {}) =>
  new Refusal(status, { success: false, message, ...more });

// What happens in meetings, and when something is paid, is told in UTC without saying so.
const plainTimes = new Set([
  'scheduledStartTime', 'scheduledEndTime', 'actualStartTime', 'actualEndTime', 'sessionStartedAt',
  'sessionEndedAt', 'startedAt', 'endedAt', 'startTime', 'endTime', 'joinTime', 'leaveTime',
  'sentAt', 'editedAt', 'pinnedAt', 'periodStartsAt', 'periodEndsAt', 'pendingSeatsEffectiveAt',
  'issuedAt', 'dueAt', 'paidAt',
]);
export const toJson = value =>
  JSON.stringify(value, (name, inner) =>
    plainTimes.has(name) && typeof inner === 'string' ? inner.replace(/Z$/, '') : inner,
  );

// An answer that is not JSON.
export class Content {
  constructor(bytes, type, { status = 200, headers = {} } = {}) {
    Object.assign(this, { bytes: Buffer.from(bytes), type, status, headers });
  }
}

export const page = html =>
  new Content(
    `<!doctype html><meta charset="utf-8"><title>Stand-in</title>
<body style="font: 16px/1.5 system-ui; max-width: 32rem; margin: 4rem auto">${html}</body>`,
    'text/html; charset=utf-8',
  );

export const escapeHtml = text =>
  String(text ?? '').replace(/[&<>"']/g, character => `&#${character.charCodeAt(0)};`);

const maxBody = 512 * 1024 * 1024;

export async function readBody(request) {
  const chunks = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size > maxBody) throw refuse(413, 'The request is too large');
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

// The body as { body } (JSON) or { files } (a form: field name -> { name, type, bytes }).
export function parseBody(bytes, type = '') {
  if (/^multipart\/form-data/i.test(type)) return { body: {}, files: parseForm(bytes, type) };
  if (!bytes.length) return { body: {}, files: {} };
  try {
    return { body: JSON.parse(bytes) ?? {}, files: {} };
  } catch {
    throw refuse(400, 'The request body is not JSON');
  }
}

function parseForm(bytes, type) {
  const [, quoted, plain] = /boundary=(?:"([^"]+)"|([^;\s]+))/i.exec(type) ?? [];
  if (!(quoted ?? plain)) throw refuse(400, 'The form has no boundary');
  const mark = Buffer.from(`--${quoted ?? plain}`);
  const fields = {};
  let from = bytes.indexOf(mark);
  while (from >= 0) {
    const start = from + mark.length + 2;
    const next = bytes.indexOf(mark, start);
    const blank = bytes.indexOf('\r\n\r\n', start);
    if (next < 0 || blank < 0) break;
    const head = bytes.toString('utf8', start, blank);
    const field = /\bname="([^"]*)"/i.exec(head)?.[1];
    if (field) {
      fields[field] = {
        name: /filename="([^"]*)"/i.exec(head)?.[1] ?? '',
        type: /content-type:\s*([^\r\n]+)/i.exec(head)?.[1] ?? 'application/octet-stream',
        bytes: bytes.subarray(blank + 4, next - 2),
      };
    }
    from = next;
  }
  return fields;
}

// A route is [method, pattern, access, handler]. Among several that fit, fixed words win over placeholders.
export function findRoute(routes, method, path) {
  const words = path.split('/');
  let best = null;
  for (const route of routes) {
    const pattern = route[1].split('/');
    if (route[0] !== method || pattern.length !== words.length) continue;
    const params = {};
    let fixed = 0;
    const fits = pattern.every((word, i) => {
      if (word.startsWith('{')) return (params[word.slice(1, -1)] = decode(words[i])) !== '';
      fixed++;
      return word === words[i];
    });
    if (fits && fixed > (best?.fixed ?? -1))
      best = { access: route[2], handler: route[3], params, fixed };
  }
  return best;
}

function decode(word) {
  try {
    return decodeURIComponent(word);
  } catch {
    throw refuse(400, 'The address is not well formed');
  }
}

// Sends bytes, honouring a single byte range so that players can seek.
export function send(request, response, { bytes, type, status, headers }) {
  const range = status === 200 && /^bytes=(\d+)-(\d*)$/.exec(request.headers.range ?? '');
  if (range && Number(range[1]) < bytes.length) {
    const first = Number(range[1]);
    const last = Math.min(range[2] ? Number(range[2]) : Infinity, bytes.length - 1);
    headers = { ...headers, 'content-range': `bytes ${first}-${last}/${bytes.length}` };
    bytes = bytes.subarray(first, last + 1);
    status = 206;
  }
  response.writeHead(status, {
    'content-type': type, 'content-length': bytes.length, 'accept-ranges': 'bytes', ...headers,
  });
  response.end(request.method === 'HEAD' ? undefined : bytes);
}

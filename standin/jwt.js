// Three-part tokens signed with HS256.
import { createHmac, timingSafeEqual } from 'node:crypto';

const encode = value => Buffer.from(JSON.stringify(value)).toString('base64url');
const signature = (text, secret) => createHmac('sha256', secret).update(text).digest();

export function signToken(claims, secret, seconds) {
  const now = Math.floor(Date.now() / 1000);
  const text = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode({ iat: now, exp: now + seconds, ...claims })}`;
  return `${text}.${signature(text, secret).toString('base64url')}`;
}

// The claims of a genuine token, also of an expired one; null for anything else.
export function readToken(token, secret) {
  const [head, body, given] = String(token ?? '').split('.');
  if (!given) return null;
  const expected = signature(`${head}.${body}`, secret);
  const actual = Buffer.from(given, 'base64url');
  if (actual.length !== expected.length || !timingSafeEqual(actual, expected)) return null;
  return JSON.parse(Buffer.from(body, 'base64url'));
}

export const isExpired = claims => claims.exp * 1000 <= Date.now();

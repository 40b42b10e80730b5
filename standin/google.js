// A stand-in for Google's consent page: choose an account, and the browser returns with a code.
import { randomUUID } from 'node:crypto';
import { allUsers, findUser, fullName } from './people.js';
import { Content, escapeHtml, page, refuse } from './http.js';

const loopback = /^http:\/\/(localhost|127\.0\.0\.1):\d+\/?$/;

// `login` (an e-mail address) or `error` in the query answers at once, for tests without a browser.
export function consentPage(app, query) {
  const wrong = [
    ['client_id', query.client_id],
    ['redirect_uri', loopback.test(query.redirect_uri)],
    ['response_type', query.response_type === 'code'],
    ['scope', /\bopenid\b/.test(query.scope)],
    ['code_challenge', /^[\w-]{43}$/.test(query.code_challenge)],
    ['code_challenge_method', query.code_challenge_method === 'S256'],
    ['state', query.state],
  ]
    .filter(([, right]) => !right)
    .map(([name]) => name);
  if (wrong.length) throw refuse(400, `Not a valid sign-in request: ${wrong.join(', ')}`);
  if (query.error) return back(query, { error: query.error });
  if (query.login) {
    const user = findUser(app, query.login);
    if (!user) throw refuse(404, 'There is no such account');
    const code = randomUUID();
    app.world.googleCodes.set(code, {
      userId: user.id, challenge: query.code_challenge, redirectUri: query.redirect_uri,
    });
    return back(query, { code });
  }
  const again = more => escapeHtml(`?${new URLSearchParams({ ...query, ...more })}`);
  const choices = allUsers(app)
    .filter(user => user.isActive)
    .map(
      user =>
        `<li><a href="${again({ login: user.email })}">${escapeHtml(user.email)}</a> ${escapeHtml(fullName(user))}</li>`,
    );
  return page(
    `<h1>Choose an account</h1><ul>${choices.join('')}</ul><p><a href="${again({ error: 'access_denied' })}">Cancel</a></p>`,
  );
}

function back(query, result) {
  const location = `${query.redirect_uri}?${new URLSearchParams({ ...result, state: query.state })}`;
  return new Content('', 'text/plain', { status: 302, headers: { location } });
}

// The user behind a code, once, and only for whoever started the sign-in.
export function redeemGoogleCode(app, code, challenge, redirectUri) {
  const found = app.world.googleCodes.get(code);
  app.world.googleCodes.delete(code);
  if (found?.challenge !== challenge || found.redirectUri !== redirectUri) return null;
  return app.world.users.get(found.userId);
}

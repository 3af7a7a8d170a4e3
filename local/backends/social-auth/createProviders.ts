/*
 * Plays the part of outside login providers by putting a page and a user name in front of a mock
 * OpenID server. A visitor's answer is turned into a request to that server's authorization
 * endpoint, and the code it gives is remembered together with the chosen account. When the code is
 * later exchanged for a token, a hook finds the account by the code and writes it into the token.
 * The phone's way skips page and code and has the token signed directly. The server starts at the
 * first use.
 */
import { type MutableToken, OAuth2Server } from 'oauth2-mock-server';
import * as v from 'valibot';
import { html, page } from '../../html';
import { RequestError } from '../../http';
import type { Answer, BackendRequest, Surroundings } from '../backend';
import { leadTo } from '../leadTo';

/**
 * The keys are also the site names under which the login pages are served, and the endings of the
 * client ids, as in `vornel-google`.
 */
const PROVIDERS: Record<string, string> = { google: 'Google', apple: 'Apple', telegram: 'Telegram' };

export type ProviderAccount = { provider: string; name: string };

/**
 * The login providers: an independent OpenID server, with a page on which visitors choose a user name. The server
 * itself enforces PKCE and nonces.
 */
export function createProviders(world: Surroundings) {
  const accounts = new Map<string, ProviderAccount>();
  // Holds the promise rather than the server, so that calls arriving during the start wait for the
  // same server instead of starting a second one.
  let server: Promise<OAuth2Server> | undefined;

  const start = async () => {
    const started = new OAuth2Server();
    await started.issuer.keys.generate('RS256');
    // Port 0 lets the system choose a free port; `open` therefore has to read the address from the
    // issuer.
    await started.start(0, '127.0.0.1');
    world.onStop(() => started.stop());
    started.service.on('beforeTokenSigning', ({ payload }: MutableToken, { body }: { body: { code?: string } }) => {
      const account = accounts.get(body.code ?? '');
      if (account) Object.assign(payload, { sub: `${account.provider}:${account.name}`, email: account.name });
    });
    return started;
  };
  const open = async () => {
    server ??= start();
    return (await server).issuer.url ?? '';
  };

  /** The return address after a login as `name`, or after a cancelled one. */
  const answer = async (provider: string, query: Record<string, string>, name: string | undefined): Promise<string> => {
    if (!PROVIDERS[provider] || query.client_id !== `vornel-${provider}`) throw new RequestError(400, 'No such client');
    if (!name) {
      // A cancelled login never reaches the server. The return address gets the standard OAuth
      // error, with `state` passed back so that the client can match it to its request.
      const url = new URL(query.redirect_uri ?? '');
      url.search = new URLSearchParams({ error: 'access_denied', state: query.state ?? '' }).toString();
      return url.href;
    }
    // The redirect is not followed, because the code has to be read from its `location` header
    // before the visitor is sent there.
    const response = await fetch(`${await open()}/authorize?${new URLSearchParams(query)}`, { redirect: 'manual' });
    const location = response.headers.get('location');
    const code = location && new URL(location).searchParams.get('code');
    if (!code) throw new RequestError(400, 'The provider refuses this request');
    accounts.set(code, { provider, name: name.toLowerCase() });
    return location;
  };

  return {
    answer,
    /** Signs the token that the phone's account sheet returns, without a login page. */
    async signForPhone({ name, clientId, nonce }: { name: string; clientId: string; nonce: string }): Promise<string> {
      // Makes sure that the server is running; `server` is undefined until the first call of
      // `open`.
      await open();
      const email = name.toLowerCase();
      return (await server!).issuer.buildToken({
        scopesOrTransform: (_, payload) =>
          Object.assign(payload, { aud: clientId, nonce, sub: `google:${email}`, email }),
      });
    },
    /** The token issuer of these providers. */
    open,
    drawPage({ site = '', query }: BackendRequest): Answer {
      const provider = PROVIDERS[site];
      if (!provider) throw new RequestError(404, 'There is no such provider');
      // The form's address repeats the whole query, so the posted answer still carries the client
      // id, state and return address of the request.
      const search = new URLSearchParams(query).toString();
      return page({
        title: `Sign in with ${provider}`,
        content: html`<p>to go on to Vornel</p>
<form method="post" action="/authorize?${search}"><label>Email <input name="name" value="ada@example.com" required></label> <button>Continue</button></form>
<form method="post" action="/authorize?${search}"><button>Cancel</button></form>`,
      });
    },
    async takeAnswer({ site = '', query, body }: BackendRequest): Promise<Answer> {
      // The Cancel form has no `name` field, and a blank name is trimmed to nothing. `answer`
      // treats both as a cancelled login.
      const name = new URLSearchParams(v.is(v.string(), body) ? body : '').get('name')?.trim();
      return leadTo(await answer(site, query, name), 'Signed in');
    },
  };
}

/*
 * Drives whole logins through the shared `oauthService`, from the provider's answer to the session
 * in the controller. The local world and the wallet start once and serve all the tests, so
 * sessions carry over from one test to the next, and only the service's own login state is reset
 * before each. `answerAs` plays the provider's page for a single opening of the browser, so a test
 * queues one answer for each page it expects.
 */
import { controlWorld, type LocalWorld, startLocalWorld } from 'local-world';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { Engine } from '~/core/Engine';
import { socialLoginSettings } from '~/platform/build-settings';
import { googleAccounts } from '~/platform/google-accounts';
import { phoneBrowser } from '~/platform/phone-browser';
import { simulatedPhone } from '~/platform/simulated-phone';
import { clearPhone } from '~/test/clearPhone';
import { type StartedWallet, startWallet } from '~/test/startWallet';
import { AuthConnection, oauthService } from './index';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let wallet: StartedWallet;

beforeAll(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
  // `authServer.ts` reads `authServerUrl` from this same object at each request, so assigning into
  // it is enough to redirect the logins. The world must be running first, because its address is
  // needed here.
  Object.assign(socialLoginSettings, {
    authServerUrl: `${world.url}/social-auth`,
    keyNodeUrls: [1, 2, 3].map((node) => `${world.url}/key-network/nodes/${node}`),
    backupStoreUrl: `${world.url}/key-network/store`,
  });
  await clearPhone();
  wallet = await startWallet();
});
afterAll(async () => {
  await wallet.stop();
  await world.stop();
});
// A login left unfinished by a failed test would otherwise make the next one fail with
// `login_in_progress`.
beforeEach(() => oauthService.resetOauthState());

/** Simulates the provider's page in the phone's browser. */
function answerAs(name: string | undefined, forge = (url: string) => url): void {
  vi.spyOn(phoneBrowser, 'openUntilReturn').mockImplementationOnce(async (url) => ({
    type: 'returned',
    url: forge(await control.run('social-auth', 'answerProvider', { url, name })),
  }));
}

const logIn = (connection: AuthConnection = AuthConnection.Google) => oauthService.logIn(connection, false);

it('opens the session of the user that the provider names, a different one for each provider', async () => {
  for (const connection of Object.values(AuthConnection)) {
    answerAs('Ada@example.com');
    expect(await logIn(connection)).toEqual({ type: 'success', existingUser: false, accountName: 'ada@example.com' });
    expect(Engine.context.SeedlessOnboardingController.state).toMatchObject({
      authConnection: connection,
      userId: `${connection}:ada@example.com`,
      isSeedlessOnboardingUserAuthenticated: true,
    });
  }
});

it("stores the answer about news with the user's login", async () => {
  answerAs('bea@example.com');
  await logIn();
  expect(await oauthService.getMarketingOptInStatus()).toEqual({ is_opt_in: false });
  await oauthService.updateMarketingOptInStatus(true);
  expect(await oauthService.getMarketingOptInStatus()).toEqual({ is_opt_in: true });
});

/**
 * Returns a function that fits `forge`. `set` replaces the value that is there, so
 * `?state=a&code=b` becomes `?state=forged&code=b`, and the rest of the provider's answer stays
 * real.
 */
const withParameter = (name: string, value: string) => (text: string) => {
  const url = new URL(text);
  url.searchParams.set(name, value);
  return url.href;
};

it.each([
  { what: 'cancelled', play: () => answerAs(undefined), code: 'user_cancelled' },
  {
    what: 'closed',
    play: () => vi.spyOn(phoneBrowser, 'openUntilReturn').mockResolvedValueOnce({ type: 'closed' }),
    code: 'user_dismissed',
  },
  { what: "another app's", play: () => answerAs('eve', withParameter('state', 'forged')), code: 'login_error' },
  { what: "another login's", play: () => answerAs('eve', withParameter('code', 'stolen')) },
])('a login that is $what has no effect, and the next one works', async ({ play, code }) => {
  play();
  // The rejection becomes a value. A login that wrongly succeeded would give a plain result
  // object, which the next line rejects.
  const failure = await logIn().catch((error) => error);
  expect(failure).toBeInstanceOf(Error);
  // The link with the replaced code passes the check of `state` and fails only at the login
  // server. That error is a plain `Error`, so this row expects `undefined`.
  expect(failure.code).toBe(code);
  answerAs('cleo@example.com');
  expect(await logIn()).toMatchObject({ type: 'success' });
});

it('allows one login at a time, and forgets one that was given up', async () => {
  let answer = (_: { type: 'closed' }) => {};
  const browser = vi.spyOn(phoneBrowser, 'openUntilReturn');
  // `spyOn` returns the spy that earlier tests have already used. Without `mockClear` their calls
  // would satisfy the `waitFor` below before this login has opened its page.
  browser.mockClear().mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const first = logIn();
  await vi.waitFor(() => expect(browser).toHaveBeenCalled());
  await expect(logIn()).rejects.toMatchObject({ code: 'login_in_progress' });
  oauthService.resetOauthState();
  answerAs('dora@example.com');
  const second = logIn();
  // Ends the abandoned login while the second one is under way. Its `finally` finds a newer login
  // number and must leave `loginInProgress` alone.
  answer({ type: 'closed' });
  await expect(first).rejects.toMatchObject({ code: 'user_dismissed' });
  expect(oauthService.localState.loginInProgress).toBe(true);
  expect(await second).toMatchObject({ accountName: 'dora@example.com' });
});

it("uses the phone's own Google account without a page, for Google only, and forgets the choice", async () => {
  simulatedPhone.set({ googleAccount: 'Finn@example.com' });
  const [browser, forget] = [vi.spyOn(phoneBrowser, 'openUntilReturn'), vi.spyOn(googleAccounts, 'forget')];
  browser.mockClear();
  expect(await logIn()).toMatchObject({ accountName: 'finn@example.com' });
  simulatedPhone.set({ owner: 'cancels' });
  await expect(logIn()).rejects.toMatchObject({ code: 'user_cancelled' });
  expect(browser).not.toHaveBeenCalled();
  // One call for the login that succeeded and one for the cancelled one. The Apple login below
  // must leave the count at two.
  expect(forget).toHaveBeenCalledTimes(2);

  answerAs('gil@example.com');
  expect(await logIn(AuthConnection.Apple)).toMatchObject({ accountName: 'gil@example.com' });
  expect(forget).toHaveBeenCalledTimes(2);
  simulatedPhone.restoreDefaults();
});

it('refuses a Google token that was made for another login', async () => {
  // Kept before the spy takes its place, so the mock can still get a real token, but with a nonce
  // other than the one that is sent to the login server.
  const { choose } = googleAccounts;
  simulatedPhone.set({ googleAccount: 'hal@example.com' });
  vi.spyOn(googleAccounts, 'choose').mockImplementationOnce(({ clientId }) =>
    choose({ clientId, nonce: 'of a login long ago' }),
  );
  // The status is part of the message that `request` in `authServer.ts` builds.
  await expect(logIn()).rejects.toThrow('401');
  simulatedPhone.restoreDefaults();
});

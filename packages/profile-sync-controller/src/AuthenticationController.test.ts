/*
 * Runs the authentication controller in a complete test phone against a local back end, covering
 * sign-in, renewal, pairing, sign-out and the signer's refusals. One world serves all tests here,
 * so its scenario and its request log are reset before each of them. Tests change the scenario,
 * the clock or the stored tokens, and then read the request paths to see what the controller did:
 * `/nonce`, `/login` and `/token` mean a full sign-in, `/token` alone a renewal.
 */
import { MESSAGE_SIGNER_MOXEL_ID } from '@nembra/message-signer';
import { controlWorld, type LocalWorld, startLocalWorld, testWallets } from 'local-world';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { createTestPhone, OTHER_PHRASE, PASSWORD } from '~/test/createTestPhone';
import { getOptionalBearerToken } from './index';

// Derived from the test phrase's sign-in key. If this changes, users lose their synced data.
const PROFILE_ID = '71275d5fee6838d57719d935cc306c26';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
beforeAll(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
});
afterAll(() => world.stop());
beforeEach(async () => {
  await control.setScenario('authentication', 'normal');
  await control.forgetRequests('authentication');
});

const setUp = (options: Partial<Parameters<typeof createTestPhone>[0]> = {}) =>
  createTestPhone({ worldUrl: world.url, ...options });
const readPaths = async () =>
  (await control.readRequests('authentication')).map(({ path }) => path!.replace('/api/v2', ''));

it('signs in once for parallel callers, always with the same profile', async () => {
  const { authentication, secrets, sources } = await setUp();
  // All calls start before a renewal has settled, so the first one registers it in `#renewals` and
  // the others await the same promise.
  const tokens = await Promise.all(Array.from({ length: 50 }, () => authentication.getBearerToken()));
  expect(new Set(tokens).size).toBe(1);
  expect(await readPaths()).toEqual(['/nonce', '/login', '/token']);
  // `needsProfilePairing` stays absent: a single profile cannot be apart from another, and
  // `getBearerToken` does not pair.
  expect(authentication.state).toEqual({
    isSignedIn: true,
    srpSessionData: { [sources()[0]!]: { profile: { profileId: PROFILE_ID, canonicalProfileId: PROFILE_ID } } },
  });
  expect(secrets.get('tokens')).toContain(tokens[0]);
});

it('needs no signature after a start, nor when its token has expired', async () => {
  const { authentication, secrets, keyrings } = await setUp();
  const token = await authentication.getBearerToken();
  // Locking drops the tokens from memory but not from storage, so getting the same token after the
  // unlock shows that it was read back.
  await keyrings.setLocked();
  await expect(authentication.getBearerToken()).rejects.toThrow('locked');
  await keyrings.submitPassword(PASSWORD);
  expect(await authentication.getBearerToken()).toBe(token);
  await control.forgetRequests('authentication');
  // Taken before the spy is installed; otherwise the mock would call itself without end.
  const { now } = Date;
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 2 * 60 * 60_000);
  await authentication.getBearerToken();
  clock.mockRestore();
  expect(await readPaths()).toEqual(['/token']);

  // If the back end has forgotten the session, the wallet signs in again.
  const old = secrets
    .get('tokens')!
    .replace(/"loginToken":"\w+/, '"loginToken":"gone')
    .replace(/"since":\d+/, '"since":0');
  // Both edits are needed. With `since` at 0 the access token is stale, and the unknown login
  // token gets its `/token` request refused, so `#renewAccess` returns undefined and `#logIn`
  // takes over.
  secrets.set('tokens', old);
  // The unlock makes the controller load the altered text; until then it would use the tokens in
  // memory.
  await keyrings.setLocked();
  await keyrings.submitPassword(PASSWORD);
  await authentication.getBearerToken();
  // The first `/token` is the renewal from above, the second is the refused one, and the last
  // three are the new sign-in.
  expect(await readPaths()).toEqual(['/token', '/token', '/nonce', '/login', '/token']);
});

it('pairs the profile of a second phrase with the first one', async () => {
  const { authentication, importPhrase, sources } = await setUp();
  const other = await importPhrase(OTHER_PHRASE);
  // The second phrase opens its session first, so the key order checked below shows that sessions
  // follow the wallet's order and not the order of sign-in.
  await authentication.getBearerToken(other);
  await authentication.performSignIn();
  const { srpSessionData, needsProfilePairing } = authentication.state;
  expect(needsProfilePairing).toBe(false);
  expect(Object.keys(srpSessionData)).toEqual(sources());
  expect(srpSessionData[other]!.profile.profileId).not.toBe(PROFILE_ID);
  expect(Object.values(srpSessionData).map(({ profile }) => profile.canonicalProfileId)).toEqual([
    PROFILE_ID,
    PROFILE_ID,
  ]);
});

it('still pairs the profile of a new phrase if another client opened its session', async () => {
  const { authentication, importPhrase } = await setUp();
  await authentication.performSignIn();
  await authentication.getBearerToken(await importPhrase(testWallets.blocked.recoveryPhrase));
  // `getBearerToken` opened the session without pairing it, but two different canonical ids in the
  // state are enough to set the flag.
  expect(authentication.state.needsProfilePairing).toBe(true);
  await authentication.requestProfilePairing();
  const { srpSessionData, needsProfilePairing } = authentication.state;
  expect(needsProfilePairing).toBe(false);
  expect(new Set(Object.values(srpSessionData).map(({ profile }) => profile.canonicalProfileId)).size).toBe(1);
});

it('deletes only the session of a phrase that leaves the wallet', async () => {
  const { authentication, importPhrase, secrets, service, sources } = await setUp();
  const other = await importPhrase(OTHER_PHRASE);
  const [kept, removed] = [await authentication.getBearerToken(), await authentication.getBearerToken(other)];
  await service.removeMultichainAccountWallet(other);
  // Polled, because the controller starts `keepOnly` from a keyring event and nobody awaits it.
  await expect.poll(() => secrets.get('tokens')).not.toContain(removed);
  expect(secrets.get('tokens')).toContain(kept);
  expect(Object.keys(authentication.state.srpSessionData)).toEqual(sources());
});

it('sends no request while outside services are off, and pauses after a failure', async () => {
  const { authentication, services } = await setUp();
  services.areOn = false;
  await expect(authentication.getBearerToken()).rejects.toThrow('switched off');
  expect(await readPaths()).toEqual([]);
  services.areOn = true;
  await control.setScenario('authentication', 'failing');
  // The first call fails and starts a pause of at least three seconds. The other four get the
  // remembered error, hence the single `/nonce`.
  for (let time = 0; time < 5; time += 1) await expect(authentication.getBearerToken()).rejects.toThrow('503');
  expect(await readPaths()).toEqual(['/nonce']);
  await control.setScenario('authentication', 'normal');
  // The pause outlasts the failure for `getBearerToken`, whereas `getSessionProfile` deletes the
  // remembered failure and tries at once.
  await expect(authentication.getBearerToken()).rejects.toThrow('503');
  expect(await authentication.getSessionProfile()).toMatchObject({ profileId: PROFILE_ID });
  await control.setScenario('authentication', 'silent');
  const startedAt = Date.now();
  const token = getOptionalBearerToken(() => authentication.performSignIn().then(() => 'late'));
  expect(await token).toBeUndefined();
  // The sign-in itself would continue for ten seconds.
  expect(Date.now() - startedAt).toBeLessThan(6000);
});

it('restores nothing after a sign-out, even if a sign-in was running', async () => {
  const { authentication, secrets } = await setUp();
  // With only `/token` slowed down, the sign-out falls between the login and the storing of its
  // tokens.
  await control.setScenario('authentication', 'slow', { only: '/token' });
  const late = authentication.getBearerToken();
  await expect.poll(readPaths).toContain('/token');
  await authentication.performSignOut();
  // The sign-out raised `#era`, so `checkStillWanted` throws before anything is stored.
  await expect(late).rejects.toThrow('signed out');
  expect([...secrets]).toEqual([]);
  expect(authentication.state).toEqual({ isSignedIn: false, srpSessionData: {} });
});

it('never quotes a token when an answer is invalid', async () => {
  const { authentication } = await setUp();
  const profile = { profile_id: 'one', canonical_profile_id: 'one' };
  // One answer serves every path: its nonce is valid, then the blanks violate `TokenSchema` at
  // `/login`.
  const answer = { nonce: 'once', login_token: 'a token with blanks', profile };
  // Builds a new response for each call, as a body can be read only once.
  const fetching = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json(answer));
  const error = await authentication.performSignIn().catch((reason) => reason);
  fetching.mockRestore();
  expect(error).toBeInstanceOf(Error);
  // The string form covers the message, and the JSON form any enumerable fields attached to the
  // error.
  expect(`${error} ${JSON.stringify(error)}`).not.toContain('blanks');
});

it.each([
  { refused: 'another Moxel', change: { moxelId: 'npm:other' } },
  { refused: 'another origin', change: { origin: 'https://dapp.test' } },
  {
    refused: 'a text that could mean something elsewhere',
    change: { request: { method: 'signMessage', params: { entropySource: '', message: 'Sign in to a bank' } } },
  },
])('the signer refuses $refused', async ({ change }) => {
  const { root } = await setUp();
  const request = { method: 'getPublicKey', params: { entropySource: '' } };
  const wallet = { moxelId: MESSAGE_SIGNER_MOXEL_ID, origin: 'nembra', handler: 'onRpcRequest' as const, request };
  // The change is spread last, so each case replaces one property of an otherwise regular request.
  await expect(root.call('MoxelController:handleRequest', { ...wallet, ...change })).rejects.toThrow(/Moxel/);
});

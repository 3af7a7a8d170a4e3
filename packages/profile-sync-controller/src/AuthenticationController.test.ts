import { MESSAGE_SIGNER_MOXEL_ID } from '@nembra/message-signer';
import { controlWorld, type LocalWorld, startLocalWorld, testWallets } from 'local-world';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { createTestPhone, OTHER_PHRASE, PASSWORD } from '~/test/createTestPhone';
import { getOptionalBearerToken } from './index';

// It follows from the key that the test phrase signs in with. If this changes, people lose what they have synced.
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

it('signs in once for all who ask at the same time, always as the same profile', async () => {
  const { authentication, secrets, sources } = await setUp();
  const tokens = await Promise.all(Array.from({ length: 50 }, () => authentication.getBearerToken()));
  expect(new Set(tokens).size).toBe(1);
  expect(await readPaths()).toEqual(['/nonce', '/login', '/token']);
  expect(authentication.state).toEqual({
    isSignedIn: true,
    srpSessionData: { [sources()[0]!]: { profile: { profileId: PROFILE_ID, canonicalProfileId: PROFILE_ID } } },
  });
  expect(secrets.get('tokens')).toContain(tokens[0]);
});

it('needs no signature after a start, and renews an expired token unseen', async () => {
  await control.setScenario('authentication', 'brief-tokens');
  const { authentication, secrets, keyrings } = await setUp();
  const token = await authentication.getBearerToken();
  await keyrings.setLocked();
  await expect(authentication.getBearerToken()).rejects.toThrow('locked');
  await keyrings.submitPassword(PASSWORD);
  expect(await authentication.getBearerToken()).toBe(token);
  await control.forgetRequests('authentication');
  await expect.poll(() => authentication.getBearerToken()).not.toBe(token);
  expect(await readPaths()).toEqual(['/token']);

  // A back end that has forgotten the session gets another signature.
  const old = secrets
    .get('tokens')!
    .replace(/"loginToken":"\w+/, '"loginToken":"gone')
    .replace(/"since":\d+/, '"since":0');
  secrets.set('tokens', old);
  await keyrings.setLocked();
  await keyrings.submitPassword(PASSWORD);
  await authentication.getBearerToken();
  expect(await readPaths()).toEqual(['/token', '/token', '/nonce', '/login', '/token']);
});

it('puts the profile of a second phrase under that of the first', async () => {
  const { authentication, importPhrase, sources } = await setUp();
  const other = await importPhrase(OTHER_PHRASE);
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

it('still has a profile to pair when another client has opened the session of a new phrase', async () => {
  const { authentication, importPhrase } = await setUp();
  await authentication.performSignIn();
  await authentication.getBearerToken(await importPhrase(testWallets.blocked.recoveryPhrase));
  expect(authentication.state.needsProfilePairing).toBe(true);
  await authentication.requestProfilePairing();
  const { srpSessionData, needsProfilePairing } = authentication.state;
  expect(needsProfilePairing).toBe(false);
  expect(new Set(Object.values(srpSessionData).map(({ profile }) => profile.canonicalProfileId)).size).toBe(1);
});

it('erases the session of a phrase that leaves the wallet, and no other', async () => {
  const { authentication, importPhrase, secrets, service, sources } = await setUp();
  const other = await importPhrase(OTHER_PHRASE);
  const [kept, removed] = [await authentication.getBearerToken(), await authentication.getBearerToken(other)];
  await service.removeMultichainAccountWallet(other);
  await expect.poll(() => secrets.get('tokens')).not.toContain(removed);
  expect(secrets.get('tokens')).toContain(kept);
  expect(Object.keys(authentication.state.srpSessionData)).toEqual(sources());
});

it('asks nobody while outside services are off, and leaves a back end alone that fails', async () => {
  const { authentication, services } = await setUp();
  services.areOn = false;
  await expect(authentication.getBearerToken()).rejects.toThrow('switched off');
  expect(await readPaths()).toEqual([]);
  services.areOn = true;
  await control.setScenario('authentication', 'failing');
  for (let time = 0; time < 5; time += 1) await expect(authentication.getBearerToken()).rejects.toThrow('503');
  expect(await readPaths()).toEqual(['/nonce']);
  await control.setScenario('authentication', 'normal');
  await expect(authentication.getBearerToken()).rejects.toThrow('503');
  expect(await authentication.getSessionProfile()).toMatchObject({ profileId: PROFILE_ID });
  await control.setScenario('authentication', 'silent');
  const startedAt = Date.now();
  const token = getOptionalBearerToken(() => authentication.performSignIn().then(() => 'late'));
  expect(await token).toBeUndefined();
  // The sign-in itself would go on for ten seconds.
  expect(Date.now() - startedAt).toBeLessThan(6000);
});

it('comes back with nothing after a sign-out, also when it was just signing in', async () => {
  const { authentication, secrets } = await setUp();
  await control.setScenario('authentication', 'slow', { only: '/token' });
  const late = authentication.getBearerToken();
  await expect.poll(readPaths).toContain('/token');
  await authentication.performSignOut();
  await expect(late).rejects.toThrow('signed out');
  expect([...secrets]).toEqual([]);
  expect(authentication.state).toEqual({ isSignedIn: false, srpSessionData: {} });
});

it('quotes no token when it cannot use an answer', async () => {
  const { authentication } = await setUp();
  const profile = { profile_id: 'one', canonical_profile_id: 'one' };
  const answer = { nonce: 'once', login_token: 'a token with blanks', profile };
  const fetching = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json(answer));
  const error = await authentication.performSignIn().catch((reason) => reason);
  fetching.mockRestore();
  expect(error).toBeInstanceOf(Error);
  expect(`${error} ${JSON.stringify(error)}`).not.toContain('blanks');
});

it.each([
  { refused: 'another Moxel', change: { moxelId: 'npm:other' } },
  { refused: 'another origin', change: { origin: 'https://dapp.test' } },
  {
    refused: 'a text that could mean something elsewhere',
    change: { request: { method: 'signMessage', params: { entropySource: '', message: 'Sign in to a bank' } } },
  },
])('has the signer refuse $refused', async ({ change }) => {
  const { root } = await setUp();
  const request = { method: 'getPublicKey', params: { entropySource: '' } };
  const wallet = { moxelId: MESSAGE_SIGNER_MOXEL_ID, origin: 'nembra', handler: 'onRpcRequest' as const, request };
  await expect(root.call('MoxelController:handleRequest', { ...wallet, ...change })).rejects.toThrow(/Moxel/);
});

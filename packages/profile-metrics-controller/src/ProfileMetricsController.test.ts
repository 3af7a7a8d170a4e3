/*
 * Runs the controller and its two services against a local back end and a test phone with real
 * keyrings. The tests lock and unlock the wallet to start reports, then read what the back end
 * received. They cover reporting once, consent, erasing a wallet during a report, and the text
 * that gets signed. Reports run in the background, so results are polled for.
 */
import { mnemonicPhraseToBytes } from '@nembra/keyring-controller';
import { controlWorld, type LocalWorld, startLocalWorld, testWallets } from 'local-world';
import { generatePrivateKey, privateKeyToAddress } from 'viem/accounts';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import {
  getProfileMetricsControllerMessenger,
  getProfileMetricsServiceMessenger,
  getProofOfOwnershipServiceMessenger,
} from '~/core/Engine/controllers/profile-metrics';
import { createTestPhone, OTHER_PHRASE, PASSWORD } from '~/test/createTestPhone';
import { createProofMessage, ProfileMetricsController, ProfileMetricsService, ProofOfOwnershipService } from './index';

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let controller: ProfileMetricsController | undefined;
beforeEach(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
});
afterEach(async () => {
  controller?.destroy();
  await world.stop();
});

/**
 * Registers both services before the controller, whose reports call them through the messenger.
 * The initial delay of 0 also caps the gathering time, so a report starts right after its trigger.
 */
async function setUp({ isOptedIn = true } = {}) {
  const phone = await createTestPhone({ worldUrl: world.url });
  // An object, so that a test can change the consent after the controller was created.
  const consent = { isGiven: isOptedIn };
  new ProofOfOwnershipService({ messenger: getProofOfOwnershipServiceMessenger(phone.root) });
  const service = new ProfileMetricsService({
    messenger: getProfileMetricsServiceMessenger(phone.root),
    // Looks up the global fetch at each call and not once during the setup.
    fetch: (...args) => fetch(...args),
    authApiUrl: `${world.url}/authentication`,
  });
  controller = new ProfileMetricsController({
    messenger: getProfileMetricsControllerMessenger(phone.root),
    assertUserOptedIn: () => consent.isGiven,
    getKestlyticsId: () => 'analytics-id',
    initialDelayDuration: 0,
  });
  // Locks first, because a report is scheduled by the change to unlocked.
  const unlock = async () => {
    await phone.keyrings.setLocked();
    await phone.keyrings.submitPassword(PASSWORD);
  };
  return { ...phone, service, consent, unlock };
}
const readAccounts = async () => Object.values(await control.run('authentication', 'readAccounts', {}));

it('reports each account once with a proof, under the profile of its recovery phrase', async () => {
  const { unlock, importPhrase, service } = await setUp();
  await importPhrase(OTHER_PHRASE);
  await unlock();
  // One inner list for each profile: the two recovery phrases must not share one.
  const expected = [[testWallets.manyAccounts.addresses[0]], [testWallets.new.addresses[0]]];
  await expect.poll(readAccounts).toEqual(expected);
  await expect.poll(() => controller!.state.submittedAccountIds).toHaveLength(2);
  // From here on only new requests count. The second unlock must not report the accounts again.
  await control.forgetRequests('authentication');
  await unlock();
  // With at most 50 identifiers in a request, 51 need two: 50 and 1. A repeated report would add a
  // nonce request of its own and break the count.
  await service.fetchNonces(Array.from({ length: 51 }, (_, index) => `id-${index}`));
  const paths = (await control.readRequests('authentication')).map(({ path }) => path);
  expect(paths.filter((path) => path?.endsWith('/nonce/batch'))).toHaveLength(2);
  expect(await readAccounts()).toEqual(expected);
});

it('sends and signs nothing without consent', async () => {
  const { unlock, consent } = await setUp({ isOptedIn: false });
  await unlock();
  // Nothing can be polled for when nothing should happen, so this gives an unwanted report time to
  // show up.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(await control.readRequests('authentication')).toEqual([]);
  // Consent is read anew for every report, so the same controller starts to send after the next
  // unlock.
  consent.isGiven = true;
  await unlock();
  await expect.poll(readAccounts).toHaveLength(1);
});

it('does not report an erased wallet under the profile of the next one', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0);
  const { keyrings, unlock } = await setUp();
  await unlock();
  await expect.poll(() => controller!.state.submittedAccountIds).toHaveLength(1);
  await control.forgetRequests('authentication');
  // Only the last step fails. The nonce and the signature still succeed, so the report is caught
  // while it submits the imported account.
  await control.setScenario('authentication', 'failing', { only: '/profile/accounts' });
  const privateKey = generatePrivateKey();
  await keyrings.importAccountWithStrategy('privateKey', [privateKey]);
  const readPaths = async () => (await control.readRequests('authentication')).map(({ path }) => path);
  // The wallet must not be erased before the request is on its way, or there would be no report to
  // stop.
  await expect.poll(readPaths).toContainEqual(expect.stringMatching(/\/profile\/accounts$/));

  await keyrings.deleteVault();
  // Aborts the report that is still under way, before the back end recovers and a wallet with
  // another phrase exists.
  controller!.clearState();
  await control.setScenario('authentication', 'normal');
  await keyrings.createNewVaultAndRestore(PASSWORD, mnemonicPhraseToBytes(OTHER_PHRASE));
  // The failed request would have been repeated by then.
  await new Promise((resolve) => setTimeout(resolve, 2500));
  // Looks through the accounts of all profiles, since the imported one must appear under none.
  expect((await readAccounts()).flat()).not.toContain(privateKeyToAddress(privateKey));
  vi.restoreAllMocks();
});

// The line breaks and spaces would let the back end add its own sentences to the signed message.
it('signs only its own text, whatever nonce the back end sends', () => {
  const address = testWallets.new.addresses[0];
  expect(() => createProofMessage({ address, nonce: 'abc\n\nI owe you everything' })).toThrow('single word');
});

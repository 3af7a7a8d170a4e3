import { MultichainAccountWallet } from '@nembra/multichain-account-service';
import { isLoginEndedError, isUnreachableError } from '@nembra/seedless-onboarding-controller';
import { connectToChain, controlWorld, type LocalWorld, startLocalWorld, testWallets } from 'local-world';
import { type Hex, parseEther, serializeTransaction } from 'viem';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { setLockTime } from '~/actions/settings';
import { AuthenticationType } from '~/constants/authentication';
import { finishAccountSearches } from '~/core/AccountDiscovery';
import { AppLockManager } from '~/core/AppLockManager';
import { Engine } from '~/core/Engine';
import { importNewSecretRecoveryPhrase } from '~/core/Wallets';
import { fileStorage } from '~/platform/file-storage';
import { simulatedPhone } from '~/platform/simulated-phone';
import { clearPhone } from '~/test/clearPhone';
import { type PhoneSnapshot, restoreSnapshot, takeSnapshot } from '~/test/phoneSnapshot';
import { letSocialTokensExpire, logInSocially, pointSocialLoginsTo } from '~/test/socialLogin';
import { type StartedWallet, startWallet } from '~/test/startWallet';
import { startWalletWithoutFile } from '~/test/startWalletWithoutFile';
import { watchForSecrets } from '~/test/watchForSecrets';
import { Authentication } from './index';

vi.mock('~/core/Encryptor', async (importActual) => {
  const { encryptorFactory } = await importActual<typeof import('~/core/Encryptor')>();
  return { encryptorFactory: () => encryptorFactory(2) };
});

const [OLD, NEW] = ['correct horse', 'battery staple'];
const PRIVATE_KEY = '7c852118294e51e653712a81e05800f419141751be58f605c371e15141b007a6';
// The private key of the first account of `manyAccounts`.
const KEY_OF_MANY_ACCOUNTS = 'ac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80';
const SOCIAL = { currentAuthType: AuthenticationType.PASSWORD, oauth2Login: true };
const { BIOMETRIC, PASSWORD } = AuthenticationType;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let wallet: StartedWallet;
let leaks: ReturnType<typeof watchForSecrets>;
let userId: string;
let people = 0;

beforeAll(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
  pointSocialLoginsTo(world.url);
});
afterAll(() => world.stop());
beforeEach(async () => {
  userId = `person ${++people}`;
  await clearPhone();
  leaks = watchForSecrets();
  wallet = await startWallet();
});
afterEach(async () => {
  await control.run('key-network', 'setNodesDown', { nodes: [] });
  await wallet.stop();
  vi.restoreAllMocks();
});

const logIn = () => logInSocially(world.url, userId);

async function create(password = OLD): Promise<void> {
  expect(await logIn()).toEqual({ isNewUser: true });
  await Authentication.newWalletAndKeychain(password, SOCIAL);
}

async function restore(password: string): Promise<void> {
  expect(await logIn()).toEqual({ isNewUser: false });
  await Authentication.newWalletAndRehydrate(password, SOCIAL);
}

/** Puts this phone aside and switches to another one, or to a new one. */
async function takePhone(phone?: PhoneSnapshot): Promise<PhoneSnapshot> {
  await wallet.stop();
  const aside = await takeSnapshot();
  if (phone) await restoreSnapshot(phone);
  else await clearPhone();
  wallet = await startWallet();
  return aside;
}

/** Overwrites some letters of a controller's vault. */
function damage({ files, ...phone }: PhoneSnapshot, controller: string, letters = 'AAAA'): PhoneSnapshot {
  const change = ([name, text]: [string, string]): [string, string] => [
    name,
    name === `persist-${controller}` ? text.replace(/(cipher[\\":]+).{4}/, `$1${letters}`) : text,
  ];
  return { ...phone, files: files.map(change) };
}

/** Fails unless the chain takes a payment from each account. */
async function payFromEach(accounts: string[]): Promise<void> {
  const chain = connectToChain({ worldUrl: world.url, chainId: 1 });
  for (const from of accounts) {
    await chain.setBalance({ address: from as Hex, value: parseEther('1') });
    const payment = {
      type: 'eip1559',
      chainId: 1,
      to: testWallets.new.addresses[0] as Hex,
      value: 1n,
      gas: 21_000n,
      maxFeePerGas: 10n ** 11n,
      nonce: await chain.getTransactionCount({ address: from as Hex }),
    } as const;
    const { r, s, yParity } = await Engine.context.KeyringController.signTransaction(payment, from);
    const serializedTransaction = serializeTransaction(payment, { r, s, yParity });
    const hash = await chain.sendRawTransaction({ serializedTransaction });
    await chain.mine({ blocks: 1 });
    expect(await chain.waitForTransactionReceipt({ hash })).toMatchObject({
      status: 'success',
      from: from.toLowerCase(),
    });
  }
}

/** The backup has only the phrase of this account. */
async function addAccount(): Promise<void> {
  const { KeyringController, MultichainAccountService } = Engine.context;
  const entropySource = KeyringController.state.keyrings[0]!.metadata.id;
  await MultichainAccountService.createNextMultichainAccountGroup({ entropySource });
}

const listAccounts = async () => (await Engine.context.KeyringController.getAccounts()).sort();
const unlock = (password: string) => Authentication.unlockWallet({ password });

it('comes back whole on another phone with a node down, and no node has seen a secret', async () => {
  await create();
  await importNewSecretRecoveryPhrase(testWallets.manyAccounts.recoveryPhrase);
  expect(await Authentication.importAccountFromPrivateKey(PRIVATE_KEY)).toBe(true);
  const phrase = await Authentication.revealSRP(OLD);
  const accounts = await listAccounts();
  expect(accounts.length).toBeGreaterThanOrEqual(3);

  await takePhone();
  await control.run('key-network', 'setNodesDown', { nodes: [2] });
  await restore(OLD);
  expect(await listAccounts()).toEqual(accounts);
  expect(await Authentication.revealSRP(OLD)).toBe(phrase);
  await payFromEach(accounts);

  const secrets = { phrase, added: testWallets.manyAccounts.recoveryPhrase, key: PRIVATE_KEY, password: OLD };
  expect(await leaks.find(secrets)).toEqual([]);
  const heard = JSON.stringify([await control.readRequests('key-network'), await control.readRequests('social-auth')]);
  for (const secret of Object.values(secrets)) expect(heard).not.toContain(secret);
});

describe('a password that another phone has changed', () => {
  it.each([{ changes: 1 }, { changes: 21 }])(
    'opens this phone after $changes changes, and the old one does not',
    async ({ changes }) => {
      await create();
      const accounts = await listAccounts();
      const first = await takePhone();
      await restore(OLD);
      for (let change = 1; change <= changes; change++) {
        const [oldPassword, newPassword] = [change === 1 ? OLD : `${NEW} ${change - 1}`, `${NEW} ${change}`];
        await Authentication.changePassword({ oldPassword, newPassword, authType: PASSWORD });
      }
      await takePhone(first);
      await expect(unlock(OLD)).rejects.toThrow('recently updated');
      await expect(unlock('a wrong one')).rejects.toThrow('Incorrect password');
      await unlock(`${NEW} ${changes}`);
      expect(await listAccounts()).toEqual(accounts);

      await Authentication.lockApp();
      await control.setScenario('key-network', 'down');
      await control.setScenario('social-auth', 'down');
      await expect(unlock(OLD)).rejects.toThrow();
      await unlock(`${NEW} ${changes}`);
      await control.setScenario('key-network', 'normal');
      await control.setScenario('social-auth', 'normal');
    },
  );
});

it('keeps accounts that are not in the backup when a request is lost while it follows a changed password', async () => {
  await create();
  await addAccount();
  const accounts = await listAccounts();
  await letSocialTokensExpire(world.url);
  const first = await takePhone();
  await restore(OLD);
  await Authentication.changePassword({ oldPassword: OLD, newPassword: NEW, authType: PASSWORD });
  await takePhone(first);
  const { fetch } = globalThis;
  let isLost = false;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    if (isLost || !String(url).includes('/social-auth')) return fetch(url, init);
    isLost = true;
    throw new TypeError('Network request failed');
  });
  const failure = await unlock(NEW).catch((error) => error);
  expect(isUnreachableError(failure)).toBe(true);
  await unlock(NEW);
  expect(await listAccounts()).toEqual(accounts);
});

it('is opened by the second attempt with a password changed elsewhere, if the answer about it is slow', async () => {
  await create();
  const first = await takeSnapshot();
  await Authentication.changePassword({ oldPassword: OLD, newPassword: NEW, authType: PASSWORD });
  await takePhone(first);
  const { toprfClient } = Engine.context.SeedlessOnboardingController;
  const fetchAuthPubKey = toprfClient.fetchAuthPubKey.bind(toprfClient);
  vi.spyOn(toprfClient, 'fetchAuthPubKey').mockImplementation(async (user) => {
    await new Promise((resolve) => setTimeout(resolve, 3500));
    return fetchAuthPubKey(user);
  });
  await expect(unlock(NEW)).rejects.toThrow('Decrypt failed');
  const { state } = Engine.context.SeedlessOnboardingController;
  await expect.poll(() => Engine.context.SeedlessOnboardingController.state).not.toBe(state);
  await unlock(NEW);
});

it("also opens when it was created in a run that could not read an older wallet's state", async () => {
  await create();
  await wallet.stop();
  await fileStorage.remove('persist-KeyringController');
  wallet = await startWalletWithoutFile('persist-SeedlessOnboardingController');
  userId = `person ${++people}`;
  await create(NEW);
  const accounts = await listAccounts();
  await takePhone(await takePhone());
  await unlock(NEW);
  expect(await listAccounts()).toEqual(accounts);
  expect(Engine.context.SeedlessOnboardingController.state.userId).toBe(userId);
});

it.each([
  { what: 'the backup vault', checksum: /$^/ },
  { what: 'a backup vault that was stored without a checksum', checksum: /,\\"checksum\\":\\"[^"]*"/ },
])('opens without a network if a letter of $what is damaged', async ({ checksum }) => {
  await create();
  const { files, ...phone } = await takePhone();
  const damage = (text: string) => text.replace(checksum, '').replace(/(cipher[\\":]+).{4}/, '$1AAAA');
  const damaged = files.map(([name, text]): [string, string] => [
    name,
    name === 'persist-SeedlessOnboardingController' ? damage(text) : text,
  ]);
  await takePhone({ ...phone, files: damaged });
  pointSocialLoginsTo('http://127.0.0.1:9');
  await unlock(OLD).finally(() => pointSocialLoginsTo(world.url));
  expect(Engine.context.KeyringController.isUnlocked()).toBe(true);
});

it.each(['AAAA', '!!!!'])(
  'comes back from the login if its keys are damaged (%s) and the phone has no copy of them',
  async (letters) => {
    await create();
    await Authentication.storePassword(OLD, BIOMETRIC);
    const accounts = await listAccounts();
    const { files, ...phone } = damage(await takePhone(), 'KeyringController', letters);
    await takePhone({ ...phone, files: files.filter(([name]) => !name.startsWith('VAULT_BACKUP')) });
    await expect(unlock(NEW)).rejects.toThrow('Decrypt failed');
    await Authentication.unlockWallet();
    expect(await listAccounts()).toEqual(accounts);
    expect(await Authentication.getType()).toMatchObject({ currentAuthType: BIOMETRIC });
    const search = vi.spyOn(MultichainAccountWallet.prototype, 'discoverAccounts').mockResolvedValue([]);
    await finishAccountSearches();
    expect(search).toHaveBeenCalledOnce();
  },
);

it('keeps damaged keys until their copy can be read, and opens them with it', async () => {
  await create();
  await addAccount();
  const accounts = await listAccounts();
  await takePhone(damage(await takePhone(), 'KeyringController'));
  const read = vi.spyOn(fileStorage, 'read').mockRejectedValue(new Error('The disk is busy'));
  await expect(unlock(OLD)).rejects.toThrow('Decrypt failed');
  read.mockRestore();
  await unlock(OLD);
  expect(await listAccounts()).toEqual(accounts);
});

it('opens with a password changed elsewhere though a letter of the backup vault is damaged', async () => {
  await create();
  const accounts = await listAccounts();
  const first = await takePhone();
  await restore(OLD);
  await Authentication.changePassword({ oldPassword: OLD, newPassword: NEW, authType: PASSWORD });
  await takePhone(damage(first, 'SeedlessOnboardingController'));
  await expect(unlock(OLD)).rejects.toThrow('recently updated');
  await unlock(NEW);
  expect(await listAccounts()).toEqual(accounts);
});

it('is found only by its password, and repeated guesses have to wait longer and longer', async () => {
  await create();
  await takePhone();
  await logIn();
  const guess = (password: string) => Authentication.newWalletAndRehydrate(password, SOCIAL);
  for (let wrong = 1; wrong <= 5; wrong++) await expect(guess(`guess ${wrong}`)).rejects.toThrow('Incorrect password');
  await expect(guess(OLD)).rejects.toMatchObject({
    cause: { message: expect.stringContaining('Too many'), waitSeconds: expect.any(Number) },
  });
  expect(Engine.context.KeyringController.state.vault).toBeUndefined();
  await control.run('world', 'moveClock', { seconds: 11 });
  await guess(OLD);
  expect(await listAccounts()).toHaveLength(1);
});

it('makes and finds nothing with two nodes down, and the next attempt works', async () => {
  await logIn();
  await control.run('key-network', 'setNodesDown', { nodes: [1, 3] });
  await expect(Authentication.newWalletAndKeychain(OLD, SOCIAL)).rejects.toThrow('SeedlessOnboardingController');
  expect(Engine.context.KeyringController.state.vault).toBeUndefined();
  await control.run('key-network', 'setNodesDown', { nodes: [] });
  await Authentication.newWalletAndKeychain(OLD, SOCIAL);

  // A new password has to reach all three nodes.
  await control.run('key-network', 'setNodesDown', { nodes: [3] });
  const change = { oldPassword: OLD, newPassword: NEW, authType: PASSWORD };
  await expect(Authentication.changePassword(change)).rejects.toThrow('Failed to change the password');
  await Authentication.lockApp();
  await unlock(OLD);
  await control.run('key-network', 'setNodesDown', { nodes: [] });
  await Authentication.changePassword(change);
  await Authentication.lockApp();
  await expect(unlock(OLD)).rejects.toThrow('Decrypt failed');
  await unlock(NEW);
});

it('keeps working while its tokens expire and are renewed, and opens after the login has ended', async () => {
  await create();
  await letSocialTokensExpire(world.url);
  expect(await Authentication.importAccountFromPrivateKey(PRIVATE_KEY)).toBe(true);
  const { SeedlessOnboardingController } = Engine.context;
  await SeedlessOnboardingController.revokePendingRefreshTokens();
  await SeedlessOnboardingController.refreshAuthTokens();
  expect(await SeedlessOnboardingController.fetchAllSecretData()).toHaveLength(2);

  const accounts = await listAccounts();
  await letSocialTokensExpire(world.url);
  await control.run('social-auth', 'revokeAll', {});
  await takePhone(await takePhone());
  await unlock(OLD);
  expect(await listAccounts()).toEqual(accounts);
  await expect(Engine.context.SeedlessOnboardingController.refreshAuthTokens()).rejects.toThrow(
    'Invalid refresh token',
  );
});

it('does not call a password wrong once its login has ended, and accepts the new one after another login', async () => {
  await create();
  const accounts = await listAccounts();
  const first = await takeSnapshot();
  await Authentication.changePassword({ oldPassword: OLD, newPassword: NEW, authType: PASSWORD });
  await control.run('social-auth', 'revokeAll', {});
  await takePhone(first);
  const { now } = Date;
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 2 * 60 * 60_000);
  const refusal = await unlock(NEW).catch((error) => error);
  expect(isLoginEndedError(refusal)).toBe(true);
  expect(Engine.context.KeyringController.isUnlocked()).toBe(false);

  await logIn();
  await unlock(NEW);
  expect(await listAccounts()).toEqual(accounts);
});

it('imports on every phone what another has added, and backs up what a killed app has not', async () => {
  await create();
  const first = await takePhone();
  await restore(OLD);
  await Authentication.importAccountFromPrivateKey(KEY_OF_MANY_ACCOUNTS);
  await importNewSecretRecoveryPhrase(testWallets.manyAccounts.recoveryPhrase);
  await Authentication.importAccountFromPrivateKey(PRIVATE_KEY);
  const accounts = await listAccounts();

  const second = await takePhone(first);
  await unlock(OLD);
  // Simulates an app that is killed between the import and its backup.
  await Engine.context.KeyringController.importAccountWithStrategy('privateKey', ['01'.repeat(32)]);
  await Authentication.syncSeedPhrases();
  await Authentication.syncSeedPhrases();
  const all = await listAccounts();
  expect(all).toEqual(expect.arrayContaining(accounts));
  expect(all).toHaveLength(accounts.length + 1);

  await takePhone(second);
  await unlock(OLD);
  await Authentication.syncSeedPhrases();
  expect(await listAccounts()).toEqual(all);
});

it.each([
  { what: 'phrase', add: () => importNewSecretRecoveryPhrase(testWallets.manyAccounts.recoveryPhrase) },
  { what: 'key', add: () => Authentication.importAccountFromPrivateKey(PRIVATE_KEY) },
])(
  'keeps nothing of a $what whose backup has failed, also when the wallet has been locked meanwhile',
  async ({ add }) => {
    await create();
    const before = await listAccounts();
    const { KeyringController, SeedlessOnboardingController } = Engine.context;
    vi.spyOn(SeedlessOnboardingController, 'addNewSecretData').mockImplementationOnce(async () => {
      await KeyringController.setLocked();
      throw new Error('The backup cannot be reached');
    });
    await expect(add()).rejects.toThrow('The backup cannot be reached');
    await unlock(OLD);
    await expect.poll(listAccounts).toEqual(before);
    await add();
    expect(await listAccounts()).not.toEqual(before);
  },
);

it('backs up again what was lost while another phone changed the password', async () => {
  await create();
  const { fetch } = globalThis;
  const storing = vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async (url, init) =>
      String(url).endsWith('/add-item') ? new Response(null, { status: 204 }) : fetch(url, init),
    );
  await Authentication.importAccountFromPrivateKey(PRIVATE_KEY);
  storing.mockRestore();
  await Authentication.syncSeedPhrases();
  const accounts = await listAccounts();
  await takePhone();
  await restore(OLD);
  expect(await listAccounts()).toEqual(accounts);
});

it('locks, opens and refuses a wrong password within seconds on a network that is silent', async () => {
  await create();
  await control.setScenario('key-network', 'silent');
  await control.setScenario('social-auth', 'silent');
  const syncing = Authentication.syncSeedPhrases().catch(() => undefined);
  const startedAt = Date.now();
  await Authentication.lockApp();
  expect(Date.now() - startedAt).toBeLessThan(3000);
  await unlock(OLD);
  expect(Date.now() - startedAt).toBeLessThan(10_000);
  expect(Engine.context.KeyringController.isUnlocked()).toBe(true);
  await Authentication.lockApp();
  const typedAt = Date.now();
  await expect(unlock(NEW)).rejects.toThrow('Decrypt failed');
  expect(Date.now() - typedAt).toBeLessThan(6000);
  await syncing;
  await control.setScenario('key-network', 'normal');
  await control.setScenario('social-auth', 'normal');
});

it('leaves no key of the backup open when the wallet locks by itself, and opens again', async () => {
  await create();
  wallet.store.dispatch(setLockTime(0));
  AppLockManager.startListening();
  simulatedPhone.set({ appPhase: 'background' });
  const { KeyringController, SeedlessOnboardingController } = Engine.context;
  const readKey = () => SeedlessOnboardingController.loadKeyringEncryptionKey().catch((error: Error) => error.message);
  await expect.poll(readKey).toContain('The vault is locked');
  await expect.poll(() => KeyringController.isUnlocked()).toBe(false);
  AppLockManager.stopListening();
  simulatedPhone.set({ appPhase: 'active' });
  await unlock(OLD);
  expect(await readKey()).toBe(await KeyringController.exportEncryptionKey());
});

it('opens although one node lies', async () => {
  await create();
  await takePhone();
  await logIn();
  const { fetch } = globalThis;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    const response = await fetch(url, init);
    if (!String(url).endsWith('/nodes/1/evaluate')) return response;
    const answer = await response.json();
    return Response.json({
      ...answer,
      evaluated: answer.evaluated.replace(/^0./, answer.evaluated[1] === '2' ? '03' : '02'),
    });
  });
  await expect(Authentication.newWalletAndRehydrate(NEW, SOCIAL)).rejects.toThrow('Incorrect password');
  await Authentication.newWalletAndRehydrate(OLD, SOCIAL);
});

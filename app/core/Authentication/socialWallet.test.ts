import { controlWorld, type LocalWorld, startLocalWorld, testWallets } from 'local-world';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { AuthenticationType } from '~/constants/authentication';
import { Engine } from '~/core/Engine';
import { importNewSecretRecoveryPhrase } from '~/core/Wallets';
import { socialLoginSettings } from '~/platform/build-settings';
import { clearPhone } from '~/test/clearPhone';
import { type PhoneSnapshot, restoreSnapshot, takeSnapshot } from '~/test/phoneSnapshot';
import { type StartedWallet, startWallet } from '~/test/startWallet';
import { watchForSecrets } from '~/test/watchForSecrets';
import { Authentication } from './index';

vi.mock('~/core/Encryptor', async (importActual) => {
  const { encryptorFactory } = await importActual<typeof import('~/core/Encryptor')>();
  return { encryptorFactory: () => encryptorFactory(2) };
});

const [OLD, NEW] = ['correct horse', 'battery staple'];
const PRIVATE_KEY = '7c852118294e51e653712a81e05800f419141751be58f605c371e15141b007a6';
const SOCIAL = { currentAuthType: AuthenticationType.PASSWORD, oauth2Login: true };
const { PASSWORD } = AuthenticationType;

let world: LocalWorld;
let control: ReturnType<typeof controlWorld>;
let wallet: StartedWallet;
let leaks: ReturnType<typeof watchForSecrets>;
let userId: string;
let people = 0;

beforeAll(async () => {
  world = await startLocalWorld();
  control = controlWorld(world.url);
  Object.assign(socialLoginSettings, {
    authServerUrl: `${world.url}/social-auth`,
    keyNodeUrls: [1, 2, 3].map((node) => `${world.url}/key-network/nodes/${node}`),
    backupStoreUrl: `${world.url}/key-network/store`,
  });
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

/** What the login at a provider leads to. */
async function logIn(): Promise<{ isNewUser: boolean }> {
  const identity = { userId, connectionId: 'google-android', group: 'google' };
  const tokens = await control.run('social-auth', 'openSession', identity);
  return Engine.context.SeedlessOnboardingController.authenticate({
    idTokens: [tokens.id_token],
    authConnection: 'google',
    authConnectionId: identity.connectionId,
    groupedAuthConnectionId: identity.group,
    userId,
    socialLoginEmail: 'ada@example.com',
    refreshToken: tokens.refresh_token,
    revokeToken: tokens.revoke_token,
    accessToken: tokens.access_token,
    metadataAccessToken: tokens.metadata_access_token,
  });
}

async function create(password = OLD): Promise<void> {
  expect(await logIn()).toEqual({ isNewUser: true });
  await Authentication.newWalletAndKeychain(password, SOCIAL);
}

async function restore(password: string): Promise<void> {
  expect(await logIn()).toEqual({ isNewUser: false });
  await Authentication.newWalletAndRehydrate(password, SOCIAL);
}

/** Puts this phone aside and takes up another, or a new one. */
async function takePhone(phone?: PhoneSnapshot): Promise<PhoneSnapshot> {
  await wallet.stop();
  const aside = await takeSnapshot();
  if (phone) await restoreSnapshot(phone);
  else await clearPhone();
  wallet = await startWallet();
  return aside;
}

const listAccounts = async () => (await Engine.context.KeyringController.getAccounts()).sort();
const unlock = (password: string) => Authentication.unlockWallet({ password });

it('comes back whole on another phone with a node down, and nobody has learnt a secret', async () => {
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

  const secrets = { phrase, added: testWallets.manyAccounts.recoveryPhrase, key: PRIVATE_KEY, password: OLD };
  expect(await leaks.find(secrets)).toEqual([]);
  const heard = JSON.stringify([await control.readRequests('key-network'), await control.readRequests('social-auth')]);
  for (const secret of Object.values(secrets)) expect(heard).not.toContain(secret);
});

describe('a password that another phone has changed', () => {
  it.each([{ changes: 1 }, { changes: 21 }])(
    'opens this one after $changes changes, the old one does not',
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

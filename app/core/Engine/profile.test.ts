import type { AccountGroupId, AccountWalletObject } from '@nembra/account-tree-controller';
import { controlWorld, type LocalWorld, startLocalWorld, testWallets } from 'local-world';
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { storePna25Acknowledged } from '~/actions/legalNotices';
import { AuthenticationType } from '~/constants/authentication';
import { Authentication } from '~/core/Authentication';
import { EngineService } from '~/core/EngineService';
import { buildSettings } from '~/platform/build-settings';
import { secureStorage } from '~/platform/secure-storage';
import { flushPersistence } from '~/store/persistence';
import { clearPhone } from '~/test/clearPhone';
import { createTestPhone } from '~/test/createTestPhone';
import { restoreSnapshot, takeSnapshot } from '~/test/phoneSnapshot';
import { type StartedWallet, startWallet } from '~/test/startWallet';
import { Engine } from './index';

vi.mock('~/core/Encryptor', async (importActual) => {
  const { encryptorFactory } = await importActual<typeof import('~/core/Encryptor')>();
  return { encryptorFactory: () => encryptorFactory(2) };
});

const PASSWORD = 'a password';
const AUTH = { currentAuthType: AuthenticationType.PASSWORD };

let world: LocalWorld;
let wallet: StartedWallet;
let logged: string[];
beforeAll(async () => {
  world = await startLocalWorld();
  const { url } = world;
  Object.assign(buildSettings, { authenticationUrl: `${url}/authentication`, userStorageUrl: `${url}/user-storage` });
});
afterAll(() => world.stop());
beforeEach(async () => {
  logged = [];
  for (const level of ['log', 'warn', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation((...values) => void logged.push(values.map(String).join(' ')));
  }
  await clearPhone();
  wallet = await startWallet();
});
afterEach(async () => {
  await wallet.stop();
  vi.restoreAllMocks();
});

const restore = (phrase: string) => Authentication.newWalletAndRestore(PASSWORD, AUTH, phrase, true);

it('keeps its tokens in secure storage only, and after a reset the next wallet has nothing of the old one', async () => {
  await restore(testWallets.funded.recoveryPhrase);
  const { AuthenticationController, AddressBookController, UserStorageController } = Engine.context;
  const token = await AuthenticationController.getBearerToken();
  const { profileId } = await AuthenticationController.getSessionProfile();
  AddressBookController.set(testWallets.new.addresses[0], 'Ada', '0x1');
  await UserStorageController.syncContactsWithUserStorage();
  await wallet.stop();
  const { files } = await takeSnapshot();
  expect(JSON.stringify(files)).toContain(profileId);
  for (const place of [JSON.stringify(files), JSON.stringify(wallet.store.getState()), logged.join()]) {
    expect(place).not.toContain(token);
  }
  expect(await secureStorage.read('backend-session')).toContain(token);

  wallet = await startWallet();
  await Authentication.unlockWallet({ password: PASSWORD });
  await Authentication.deleteWallet();
  expect(await secureStorage.has('backend-session')).toBe(false);
  await restore(testWallets.new.recoveryPhrase);
  const next = Engine.context;
  expect((await next.AuthenticationController.getSessionProfile()).profileId).not.toBe(profileId);
  await next.UserStorageController.syncContactsWithUserStorage();
  expect(next.AddressBookController.list()).toEqual([]);
  const entries = await controlWorld(world.url).run('user-storage', 'readEntries', {});
  const contacts = entries.filter(({ feature }) => feature === 'addressBook');
  expect(contacts.map(({ profile }) => profile)).toEqual([profileId]);

  // Restoring the first phrase brings its contacts back.
  await Authentication.deleteWallet();
  await restore(testWallets.funded.recoveryPhrase);
  await Engine.context.UserStorageController.syncContactsWithUserStorage();
  expect(Engine.context.AddressBookController.list().map(({ name }) => name)).toEqual(['Ada']);
});

it('completes after a restart the sync in which its process was killed', async () => {
  const other = await createTestPhone({ worldUrl: world.url, phrase: testWallets.blocked.recoveryPhrase });
  await other.authentication.performSignIn();
  await other.service.createNextMultichainAccountGroup({ entropySource: other.sources()[0]! });
  const [{ id, groups }] = other.tree.getAccountWalletObjects() as [AccountWalletObject];
  other.tree.setAccountWalletName(id, 'Family');
  other.tree.setAccountGroupName(Object.keys(groups)[1] as AccountGroupId, 'Rent');
  other.contacts.set(testWallets.new.addresses[0], 'Ada', '0x1');
  await other.tree.syncWithUserStorage();
  await other.storage.syncContactsWithUserStorage();

  const sync = async () => {
    const { AccountTreeController, AddressBookController, UserStorageController } = Engine.context;
    await AccountTreeController.syncWithUserStorage();
    await UserStorageController.syncContactsWithUserStorage();
    const [wallet] = AccountTreeController.getAccountWalletObjects();
    const accounts = Object.values(wallet!.groups).map(({ metadata }) => metadata.name);
    return { wallet: wallet!.metadata.name, accounts, contacts: AddressBookController.list().map(({ name }) => name) };
  };
  await restore(testWallets.blocked.recoveryPhrase);
  Engine.context.AddressBookController.set(testWallets.funded.addresses[0], 'Bob', '0x1');
  await flushPersistence();
  const killed = await takeSnapshot();
  const synced = { wallet: 'Family', accounts: ['Account 1', 'Rent'], contacts: ['Bob', 'Ada'] };
  expect(await sync()).toEqual(synced);
  await wallet.stop();
  await restoreSnapshot(killed);
  wallet = await startWallet();
  await Authentication.unlockWallet({ password: PASSWORD });
  expect(await sync()).toEqual(synced);
});

it('sends the analytics id to the back end only with both consents', async () => {
  const control = controlWorld(world.url);
  const readId = async () => {
    await control.forgetRequests('authentication');
    await Engine.context.AuthenticationController.performSignIn();
    const requests = await control.readRequests('authentication');
    const login = requests.find(({ path }) => path?.endsWith('/login'))!;
    return (login.body as { client: { kestlytics_id: string } }).client.kestlytics_id;
  };
  await restore(testWallets.funded.recoveryPhrase);
  expect(await readId()).toBe('');
  Engine.context.AnalyticsController.optIn();
  EngineService.flushState();
  expect(await readId()).toBe('');
  wallet.store.dispatch(storePna25Acknowledged());
  expect(await readId()).toBe(Engine.context.AnalyticsController.state.analyticsId);
});

import { MultichainAccountService } from '@nembra/multichain-account-service';
import { SeedlessOnboardingController } from '@nembra/seedless-onboarding-controller';
import { TEST_MNEMONIC } from '@nembra/test-kit';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { mainNavigatorReady, onNavigationReady, setCurrentRoute } from '~/actions/navigation';
import { clearOnboarding } from '~/actions/onboarding';
import { setDataCollectionForMarketing } from '~/actions/security';
import { setLockTime, toggleBasicFunctionality } from '~/actions/settings';
import { lockedApp, logOut, setIsErasing } from '~/actions/user';
import { AuthenticationType } from '~/constants/authentication';
import { AppStateEventProcessor } from '~/core/AppStateEventProcessor';
import { Authentication } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { EngineHolder } from '~/core/Engine/holder';
import { SecureCredentialStore } from '~/core/SecureCredentialStore';
import { NavigationHolder, type NavigationReference, type ResetState } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { fileStorage } from '~/platform/file-storage';
import { simulatedPhone } from '~/platform/simulated-phone';
import { type StartedStore, startStore } from '~/store/sagas/startStore';
import { clearPhone } from '~/test/clearPhone';
import { startWallet } from '~/test/startWallet';
import type { WalletServices } from './services';

vi.mock('~/core/Encryptor', async (importActual) => {
  const { encryptorFactory } = await importActual<typeof import('~/core/Encryptor')>();
  return { encryptorFactory: () => encryptorFactory(2) };
});

const { LOGIN, ROOT_NAV, HOME_NAV } = RouteNames.ONBOARDING;
const PASSWORD = 'correct horse';

let app: StartedStore;
/** The open routes, from bottom to top. */
let open: string[];
let wasUnlockedAtLockScreen: boolean | undefined;

const isUnlocked = () => Engine.context.KeyringController.isUnlocked();
const navigation = {
  reset: ({ routes }: ResetState) => {
    open = routes.map(({ name }) => name);
  },
  navigate: (name: string) => {
    wasUnlockedAtLockScreen = isUnlocked();
    open = [...open, name];
  },
  getRootState: () => ({ routes: open.map((name) => ({ name })) }),
} as unknown as NavigationReference;

const playAuthentication: NonNullable<WalletServices['authentication']> = {
  unlockWallet: (options) => Authentication.unlockWallet(options),
  askIsPasswordOutdated: () => Authentication.askIsPasswordOutdated(),
};

async function startApp(services?: WalletServices): Promise<void> {
  open = [];
  app = startStore(services);
  NavigationHolder.navigation = navigation;
  app.store.dispatch(onNavigationReady());
  // On a new phone, a screen is open before the Engine runs.
  await vi.waitUntil(() => open.length > 0 && app.store.getState().user.appServicesReady);
}

async function endApp(): Promise<void> {
  await Engine.destroyEngine();
  await app.stop();
}

async function createWallet(type: AuthenticationType = AuthenticationType.BIOMETRIC): Promise<void> {
  const wallet = await startWallet();
  await Authentication.newWalletAndRestore(PASSWORD, { currentAuthType: type }, TEST_MNEMONIC, true);
  await wallet.stop();
}

beforeEach(async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  vi.spyOn(console, 'error').mockReturnValue();
  vi.stubGlobal('requestAnimationFrame', (callback: () => void) => setTimeout(callback));
  await clearPhone();
});
afterEach(async () => {
  await endApp();
  AppStateEventProcessor.clearPendingDeeplink();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('start', () => {
  it.each([
    { disk: 'an empty disk', hadEngine: [false] },
    { disk: 'a backup', file: 'VAULT_BACKUP_TEMP', hadEngine: [true] },
    { disk: 'a damaged vault', file: 'damaged-persist-KeyringController', hadEngine: [true] },
  ])('leads from $disk into onboarding, once, after looking for stored keys', async ({ file, hadEngine }) => {
    if (file) await fileStorage.write(file, 'a vault');
    const { reset } = navigation;
    const seen: boolean[] = [];
    vi.spyOn(navigation, 'reset').mockImplementation((state) => {
      seen.push(EngineHolder.isRunning);
      reset(state);
    });
    await startApp();
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(open).toEqual([ROOT_NAV]);
    expect(seen).toEqual(hadEngine);
    expect(app.store.getState().user.existingUser).toBe(false);
  });

  it.each([
    { left: 'no keys', backup: undefined, erased: true },
    { left: 'the backup of a later wallet', backup: 'VAULT_BACKUP', erased: false },
  ])(
    'finishes an interrupted reset before a new wallet can be created, but not if it finds $left',
    async ({ backup, erased }) => {
      await createWallet();
      const vault = (await fileStorage.read('VAULT_BACKUP'))!;
      await clearPhone();
      const phone = await startWallet();
      phone.store.dispatch(setIsErasing(true));
      await phone.stop();
      await fileStorage.remove('persist-KeyringController');
      if (backup) await fileStorage.write(backup, vault);
      const seen: boolean[] = [];
      const deleteWallet = vi.fn(async () => {
        seen.push(open.length > 0);
        await new Promise((resolve) => setTimeout(resolve, 50));
        seen.push(open.length > 0);
      });
      await startApp({ authentication: { ...playAuthentication, deleteWallet } });
      expect(open).toEqual([ROOT_NAV]);
      expect(seen).toEqual(erased ? [false, false] : []);
    },
  );

  it.each([
    { type: AuthenticationType.BIOMETRIC, owner: 'accepts', first: HOME_NAV },
    { type: AuthenticationType.BIOMETRIC, owner: 'refuses', first: LOGIN },
    { type: AuthenticationType.PASSWORD, owner: 'accepts', first: LOGIN },
  ] as const)('opens $first for a wallet with $type whose owner $owner', async ({ type, owner, first }) => {
    await createWallet(type);
    // The settings are lost, but the vault proves that there is a wallet.
    await fileStorage.remove('persist-root');
    simulatedPhone.set({ owner });
    await startApp();
    expect(open).toEqual([first]);
    expect(isUnlocked()).toBe(first === HOME_NAV);
    expect(app.store.getState()).toMatchObject({
      user: { existingUser: true, passwordSet: true, userLoggedIn: first === HOME_NAV },
      onboarding: { completedOnboarding: true },
    });
  });

  it.each([
    { answer: 'does not answer', first: HOME_NAV },
    { answer: 'answers during the fingerprint that the password is outdated', isOutdated: true, first: LOGIN },
  ])('asks a social login once, waits for three seconds, and opens $first if it $answer', async (scenario) => {
    await createWallet();
    await fileStorage.write('persist-SeedlessOnboardingController', JSON.stringify({ vault: 'encrypted' }));
    let answer = (_isOutdated: boolean) => {};
    const check = vi.spyOn(SeedlessOnboardingController.prototype, 'checkIsPasswordOutdated').mockReturnValue(
      new Promise((resolve) => {
        answer = resolve;
      }),
    );
    const { getGenericPassword } = SecureCredentialStore;
    vi.spyOn(SecureCredentialStore, 'getGenericPassword').mockImplementation(async () => {
      if (scenario.isOutdated) answer(true);
      return getGenericPassword.call(SecureCredentialStore);
    });
    const startedAt = Date.now();
    await startApp({ authentication: Authentication });
    expect(Date.now() - startedAt).toBeLessThan(5_000);
    expect(check).toHaveBeenCalledOnce();
    expect(open).toEqual([scenario.first]);
    expect(isUnlocked()).toBe(scenario.first === HOME_NAV);
  });

  it('starts Moxels after the home is shown, and searches accounts again when the flags enable another chain', async () => {
    await createWallet();
    const calls: string[] = [];
    const note = (name: string) => async () => void calls.push(name);
    await startApp({
      authentication: Authentication,
      moxels: {
        updateRegistry: async () => {},
        hold: note('hold'),
        release: note('release'),
        bringAccountsUpToDate: note('bring'),
      },
    });
    app.store.dispatch(mainNavigatorReady());
    await new Promise((resolve) => setTimeout(resolve, 2_000));
    expect(calls).toEqual(['hold']);
    const started = ['hold', 'release', 'bring'];
    await expect.poll(() => calls).toEqual(started);
    const flags = Engine.context.RemoteFeatureFlagController;
    flags.setFlagOverride('stellarAccounts', true);
    await expect.poll(() => calls).toEqual([...started, 'release', 'bring']);
    flags.setFlagOverride('anythingElse', true);
    await new Promise((resolve) => setTimeout(resolve, 3_500));
    expect(calls).toHaveLength(5);
    app.store.dispatch(logOut());
    expect(calls.at(-1)).toBe('hold');
  });

  it.each([
    { type: AuthenticationType.BIOMETRIC, next: HOME_NAV },
    { type: AuthenticationType.PASSWORD, next: LOGIN },
  ])('leads a new window of the running app to $next', async ({ type, next }) => {
    await createWallet(type);
    await startApp();
    open = [RouteNames.LOCK_SCREEN];
    app.store.dispatch(onNavigationReady());
    await expect.poll(() => open).toEqual([next]);
    expect(isUnlocked()).toBe(next === HOME_NAV);
  });
});

describe('lock', () => {
  const leaveFor = (milliseconds: number) => {
    simulatedPhone.set({ appPhase: 'background' });
    // Move only the clock: timers don't run in the background.
    vi.setSystemTime(Date.now() + milliseconds);
    simulatedPhone.set({ appPhase: 'active' });
  };

  beforeEach(async () => {
    await createWallet();
    await startApp();
    vi.useFakeTimers({ toFake: ['Date'] });
  });

  it.each([
    { lockTime: 5000, away: 4900, locks: false },
    { lockTime: 5000, away: 5000, locks: true },
    { lockTime: 5000, away: -60_000, locks: true },
    { lockTime: 0, away: 0, locks: true },
    { lockTime: -1, away: 1e9, locks: false },
  ])('after $away ms with a lock time of $lockTime: $locks', async ({ lockTime, away, locks }) => {
    simulatedPhone.set({ owner: 'refuses' });
    app.store.dispatch(setLockTime(lockTime));
    leaveFor(away);
    await (locks ? vi.waitUntil(() => open[0] === LOGIN) : new Promise((resolve) => setTimeout(resolve, 20)));
    expect(isUnlocked()).toBe(!locks);
    expect(wasUnlockedAtLockScreen).toBe(locks ? false : undefined);
    wasUnlockedAtLockScreen = undefined;
  });

  it.each([{ after: 'a lock' }, { after: 'a logout' }])(
    'counts the time away of a user who left while the wallet was opening after $after',
    async ({ after }) => {
      simulatedPhone.set({ owner: 'refuses' });
      app.store.dispatch(setLockTime(5000));
      if (after === 'a lock') leaveFor(5000);
      else await Authentication.lockApp({ reset: false });
      await vi.waitUntil(() => open[0] === LOGIN);

      const opening = Authentication.unlockWallet({ password: PASSWORD });
      simulatedPhone.set({ appPhase: 'background' });
      await opening;
      vi.setSystemTime(Date.now() + 5000);
      simulatedPhone.set({ appPhase: 'active' });
      await vi.waitUntil(() => !isUnlocked());
    },
  );

  it('rejects open requests, and returns to the last screen', async () => {
    const request = Engine.context.ApprovalController.addRequest({ origin: 'a.io', type: 'any' }, false);
    const answer = expect(request).rejects.toMatchObject({ code: 4001 });
    app.store.dispatch(setLockTime(0));
    simulatedPhone.set({ appPhase: 'background' });
    await vi.waitUntil(() => open.includes(RouteNames.LOCK_SCREEN));
    await answer;
    app.store.dispatch(lockedApp());
    const unlock = vi.spyOn(Authentication, 'unlockWallet');
    simulatedPhone.set({ appPhase: 'active' });
    await vi.waitUntil(() => !open.includes(RouteNames.LOCK_SCREEN));
    expect(open).toEqual([HOME_NAV]);
    expect(isUnlocked()).toBe(true);
    expect(unlock).toHaveBeenCalledOnce();
  });

  it('does not try to unlock after a logout', async () => {
    app.store.dispatch(setLockTime(0));
    simulatedPhone.set({ appPhase: 'background' });
    await vi.waitUntil(() => open.includes(RouteNames.LOCK_SCREEN));
    app.store.dispatch(logOut());
    const unlock = vi.spyOn(Authentication, 'unlockWallet');
    simulatedPhone.set({ appPhase: 'active' });
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(unlock).not.toHaveBeenCalled();
  });
});

describe('links', () => {
  const parse = vi.fn(async (_url: string, _options: { origin: string }) => undefined);
  const playServices = (): WalletServices => ({
    authentication: Authentication,
    deeplinks: { start: vi.fn(), parse },
    sdk: {
      startSDKServicesInitialization: () => Promise.reject(new Error('no line')),
      waitForSDKServicesInitialization: () => Promise.reject(new Error('no line')),
    },
    moxels: {
      updateRegistry: () => Promise.reject(new Error('no line')),
      hold() {},
      release() {},
      bringAccountsUpToDate: async () => {},
    },
  });

  beforeEach(() => parse.mockClear());

  it('opens a link into onboarding without a wallet', async () => {
    await startApp(playServices());
    simulatedPhone.openLink('vornel://onboarding?type=google');
    expect(AppStateEventProcessor.pendingDeeplink).toBeUndefined();
    await vi.waitFor(() => expect(parse).toHaveBeenCalledOnce());
    parse.mockClear();
    simulatedPhone.openLink('https://link.vornel.example/onboarding?type=srp');
    expect(AppStateEventProcessor.pendingDeeplink).toBeUndefined();
    expect(parse).not.toHaveBeenCalled();
    await vi.waitFor(() =>
      expect(parse).toHaveBeenCalledExactlyOnceWith('https://link.vornel.example/onboarding?type=srp', {
        origin: 'deeplink',
      }),
    );
  });

  it('opens the link by which another window of the running app was opened', async () => {
    await createWallet();
    await startApp(playServices());
    app.store.dispatch(mainNavigatorReady());
    vi.stubGlobal('location', { search: '?link=vornel%3A%2F%2Fswap' });
    // After an error the same window is drawn again.
    app.store.dispatch(onNavigationReady());
    AppStateEventProcessor.noteNewWindow();
    app.store.dispatch(onNavigationReady());
    await vi.waitFor(() => expect(parse).toHaveBeenCalledExactlyOnceWith('vornel://swap', { origin: 'deeplink' }));
    vi.stubGlobal('location', undefined);
  });

  it('keeps a link until the wallet is open, despite a malformed link and a failing service', async () => {
    await createWallet();
    simulatedPhone.set({ owner: 'refuses' });
    await startApp(playServices());
    simulatedPhone.openLink('no link at all');
    expect(AppStateEventProcessor.pendingDeeplink).toBeUndefined();
    simulatedPhone.openLink('vornel://connect?channel=1');
    expect(AppStateEventProcessor.pendingDeeplink).toBe('vornel://connect?channel=1');

    await Authentication.unlockWallet({ password: PASSWORD });
    app.store.dispatch(mainNavigatorReady());
    // Wait: the login screen closes by a reset of the navigation.
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(parse).not.toHaveBeenCalled();
    open = [HOME_NAV];
    app.store.dispatch(setCurrentRoute(RouteNames.WALLET_VIEW));
    await vi.waitFor(() => expect(parse).toHaveBeenCalledOnce());
    simulatedPhone.openLink('vornel://send');
    await vi.waitFor(() => expect(parse).toHaveBeenLastCalledWith('vornel://send', { origin: 'deeplink' }));
  });
});

it("remembers a new user's campaign over a restart, until marketing data is refused", async () => {
  const getCampaign = () => app.store.getState().attribution.attribution?.utm_campaign;
  await startApp();
  simulatedPhone.openLink('vornel://home?utm_campaign=spring');
  expect(getCampaign()).toBe('spring');
  app.store.dispatch(clearOnboarding());
  expect(getCampaign()).toBeUndefined();
  simulatedPhone.openLink('vornel://home?utm_campaign=spring');
  await endApp();
  await startApp();
  expect(getCampaign()).toBe('spring');
  app.store.dispatch(setDataCollectionForMarketing(true));
  expect(getCampaign()).toBe('spring');
  app.store.dispatch(setDataCollectionForMarketing(false));
  expect(getCampaign()).toBeUndefined();
  simulatedPhone.openLink('vornel://home?utm_campaign=summer');
  expect(getCampaign()).toBeUndefined();
});

it('tells the clients when basic functionality is switched, and after a start with the switch off', async () => {
  const tell = vi.spyOn(MultichainAccountService.prototype, 'setBasicFunctionality');
  await startApp();
  expect(tell).not.toHaveBeenCalled();
  app.store.dispatch(toggleBasicFunctionality(false));
  expect(tell.mock.calls).toEqual([[false]]);

  // A client that is still handling one switch must get the next one too.
  tell.mockReturnValueOnce(new Promise(() => undefined));
  for (const isEnabled of [true, false]) {
    await new Promise(setImmediate);
    app.store.dispatch(toggleBasicFunctionality(isEnabled));
  }
  expect(tell.mock.calls).toEqual([[false], [true], [false]]);

  await endApp();
  tell.mockClear();
  await startApp();
  expect(tell.mock.calls).toEqual([[false]]);
});

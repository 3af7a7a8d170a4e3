import { TEST_MNEMONIC } from '@nembra/test-kit';
import type { TransactionPayLeftCheckout } from '@nembra/transaction-pay-controller';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { setAllowLoginWithRememberMe } from '~/actions/security';
import { setExistingUser, setOnboardingStepperStep } from '~/actions/user';
import { AuthenticationType } from '~/constants/authentication';
import { getVaultFromBackup } from '~/core/BackupVault';
import { Engine, RESET_LIMIT_MS } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { SecureCredentialStore } from '~/core/SecureCredentialStore';
import { strings } from '~/locales/i18n';
import { fastStorage, openFastStorage } from '~/platform/fast-storage';
import { fileStorage } from '~/platform/file-storage';
import { secureStorage } from '~/platform/secure-storage';
import { simulatedPhone } from '~/platform/simulated-phone';
import { RESET_TABLES } from '~/tables/reset';
import { clearPhone } from '~/test/clearPhone';
import { type StartedWallet, startWallet } from '~/test/startWallet';
import { startWalletWithoutFile } from '~/test/startWalletWithoutFile';
import { watchForSecrets } from '~/test/watchForSecrets';
import { alerts } from '~/util/alert';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { gatherTables } from '~/util/tables';
import { Authentication, AuthenticationError, doesPasswordMatch } from './index';

vi.mock('~/core/Encryptor', async (importActual) => {
  const { encryptorFactory } = await importActual<typeof import('~/core/Encryptor')>();
  return { encryptorFactory: () => encryptorFactory(2) };
});

const PASSWORD = 'correct horse';
const PRIVATE_KEY = 'ac0974bec39a17e36ba4a6b4d238ff944bacb478cbed5efcae784d7bf4f2ff80';
const { BIOMETRIC, PASSCODE, DEVICE_AUTHENTICATION, REMEMBER_ME } = AuthenticationType;

let wallet: StartedWallet;
let leaks: ReturnType<typeof watchForSecrets>;

const restart = async () => {
  await wallet.stop();
  wallet = await startWallet();
};
const getState = () => ReduxService.store.getState();
const isUnlocked = () => Engine.context.KeyringController.isUnlocked();
const restore = (currentAuthType: AuthenticationType = AuthenticationType.PASSWORD) =>
  Authentication.newWalletAndRestore(PASSWORD, { currentAuthType }, TEST_MNEMONIC, true);

beforeEach(async () => {
  await clearPhone();
  leaks = watchForSecrets();
  wallet = await startWallet();
});
afterEach(async () => {
  await wallet.stop();
  vi.restoreAllMocks();
});

it('leaves no secret in the clear from the first run to the end of the wallet', async () => {
  await restore(BIOMETRIC);
  await Authentication.lockApp({ reset: false });
  await Authentication.unlockWallet();
  await expect(Authentication.unlockWallet({ password: 'wrong horse' })).rejects.toThrow('Decrypt failed');
  expect(await Authentication.revealSRP(PASSWORD)).toBe(TEST_MNEMONIC);
  const [address] = await Engine.context.KeyringController.getAccounts();
  expect(await Authentication.revealPrivateKey(PASSWORD, address!)).toBe(PRIVATE_KEY);
  await Engine.context.KeyringController.changePassword('battery staple');
  await Authentication.storePassword('battery staple', AuthenticationType.PASSWORD);
  await restart();
  await Authentication.unlockWallet({ password: 'battery staple' });

  const secrets = { phrase: TEST_MNEMONIC, privateKey: PRIVATE_KEY, password: PASSWORD, newPassword: 'battery staple' };
  expect(await leaks.find(secrets)).toEqual([]);
  // The search itself works: it finds the address, which is no secret.
  expect(await leaks.find({ address: address! })).toContain('address in the store');
  expect(await leaks.find({ address: address! })).toContain('address in the file persist-AccountsController');
  wallet.store.dispatch(setOnboardingStepperStep('money', 2));
  const gasFeePreferences = { userFeeLevel: 'high' } as const;
  Engine.context.PreferencesController.setAdvancedGasFee({ account: address!, chainId: '0x1', gasFeePreferences });
  await Authentication.deleteWallet();
  expect(await leaks.find(secrets)).toEqual([]);
  await restart();
  expect(await leaks.find({ address: address! })).toEqual([]);
  expect(getState().user.onboardingSteppers).toEqual({});
});

describe('opening', () => {
  it.each([
    { type: BIOMETRIC, opens: true },
    { type: PASSCODE, opens: true },
    { type: DEVICE_AUTHENTICATION, opens: true },
    { type: REMEMBER_ME, opens: false },
    { type: AuthenticationType.PASSWORD, opens: false },
    { type: AuthenticationType.UNKNOWN, opens: false },
  ])('without typing after a restart with the type $type: $opens', async ({ type, opens }) => {
    await restore(type);
    const accounts = await Engine.context.KeyringController.getAccounts();
    expect(getState().security.osAuthEnabled).toBe(opens);
    expect((await Authentication.getType()).currentAuthType).toBe(opens ? type : 'password');
    await restart();
    const opening = Authentication.unlockWallet();
    if (!opens) await expect(opening).rejects.toThrow('User not authenticated');
    await opening.catch(() => undefined);
    expect(isUnlocked()).toBe(opens);
    await Authentication.unlockWallet({ password: PASSWORD });
    expect(await Engine.context.KeyringController.getAccounts()).toEqual(accounts);
    expect(getState().user.userLoggedIn).toBe(true);
  });

  it('remembers while the setting is on, also a changed password', async () => {
    await restore(REMEMBER_ME);
    wallet.store.dispatch(setAllowLoginWithRememberMe(true));
    const change = { oldPassword: PASSWORD, newPassword: 'battery staple', authType: AuthenticationType.PASSWORD };
    expect(await Authentication.changePassword(change)).toBe(AuthenticationType.PASSWORD);
    await restart();
    await Authentication.unlockWallet();
    await Authentication.lockApp({ reset: false, allowRememberMe: false });
    await expect(Authentication.unlockWallet()).rejects.toThrow('User not authenticated');
  });

  it.each([
    { owner: 'cancels', message: 'Error: Cancel' },
    { owner: 'refuses', message: 'code: 7' },
  ] as const)('stays closed when the owner $owner', async ({ owner, message }) => {
    await restore(BIOMETRIC);
    await Authentication.lockApp({ reset: false });
    simulatedPhone.set({ owner });
    await expect(Authentication.unlockWallet()).rejects.toThrow(message);
    await expect(Authentication.reauthenticate()).rejects.toThrow('BIOMETRIC_ERROR: ');
    expect(isUnlocked()).toBe(false);
  });

  it('locks the keys again when the accounts fail to open, but not when only the vault of the backup is damaged', async () => {
    await restore();
    await Authentication.lockApp();
    const { MultichainAccountService } = Engine.context;
    vi.spyOn(MultichainAccountService, 'init').mockRejectedValueOnce(new Error('no accounts'));
    await expect(Authentication.unlockWallet({ password: PASSWORD })).rejects.toThrow('no accounts');
    expect([isUnlocked(), getState().user.userLoggedIn]).toEqual([false, false]);

    await wallet.stop();
    await fileStorage.write('persist-SeedlessOnboardingController', JSON.stringify({ vault: 'encrypted' }));
    wallet = await startWallet();
    await Authentication.unlockWallet({ password: PASSWORD });
    expect(isUnlocked()).toBe(true);
  });
});

describe('locking', () => {
  it('locks the keys even when the phone does not delete the password', async () => {
    await restore();
    simulatedPhone.set({ secureStorageError: 'failed' });
    await expect(Authentication.lockApp()).rejects.toThrow(AuthenticationError);
    expect([isUnlocked(), getState().user.userLoggedIn]).toEqual([false, false]);
  });

  it('wins over an unlock that is still under way', async () => {
    await restore();
    await Authentication.lockApp();
    const opening = Authentication.unlockWallet({ password: PASSWORD }).catch(() => undefined);
    await Authentication.lockApp();
    await opening;
    expect([isUnlocked(), getState().user.userLoggedIn]).toEqual([false, false]);
  });

  it('keeps or deletes the stored password as asked', async () => {
    await restore(BIOMETRIC);
    await Authentication.lockApp({ reset: false });
    expect(await SecureCredentialStore.getStoredType()).toBe(BIOMETRIC);
    await Authentication.lockApp();
    expect(await SecureCredentialStore.getStoredType()).toBeUndefined();
    await expect(Authentication.reauthenticate('')).rejects.toThrow('PASSWORD_NOT_SET_WITH_BIOMETRICS: ');
  });
});

describe('a password that the user has to type', () => {
  const isStored = () => secureStorage.has('wallet-password');

  it.each([AuthenticationType.PASSWORD, AuthenticationType.UNKNOWN])('is not stored under "%s"', async (type) => {
    await restore(BIOMETRIC);
    await Authentication.storePassword(PASSWORD, type);
    expect(await isStored()).toBe(false);
    const matches = await Promise.all([PASSWORD, PASSWORD.toUpperCase()].map(doesPasswordMatch));
    expect(matches.map(({ valid }) => valid)).toEqual([true, false]);
  });

  it.each([AuthenticationType.PASSWORD, undefined])('is erased when it is found under the type %s', async (type) => {
    await restore();
    await Authentication.lockApp();
    await secureStorage.write('wallet-password', PASSWORD);
    if (type) await secureStorage.write('wallet-password-type', type);
    await expect(Authentication.unlockWallet()).rejects.toThrow();
    expect(await isStored()).toBe(false);
  });

  it.each([
    { type: REMEMBER_ME, stays: false },
    { type: BIOMETRIC, stays: true },
  ])('is still stored after a lock that ends "remember me", for the type $type: $stays', async ({ type, stays }) => {
    await restore(type);
    await Authentication.lockApp({ reset: false, allowRememberMe: false });
    expect(await isStored()).toBe(stays);
  });
});

describe('creating', () => {
  it('leaves the wallet that is there alone for an invalid phrase', async () => {
    await restore();
    const { vault } = Engine.context.KeyringController.state;
    const invalid = TEST_MNEMONIC.replace('junk', 'test');
    const creating = Authentication.newWalletAndRestore('new', { currentAuthType: BIOMETRIC }, invalid, true);
    await expect(creating).rejects.toMatchObject({ customErrorMessage: 'The wallet could not be created' });
    expect(Engine.context.KeyringController.state.vault).toBe(vault);
    await Authentication.unlockWallet({ password: PASSWORD });
  });

  it('does not report a wallet before its keys are on disk', async () => {
    simulatedPhone.set({ isFileStorageFailing: true });
    const creating = Authentication.newWalletAndKeychain(PASSWORD, { currentAuthType: BIOMETRIC });
    await expect(creating).rejects.toThrow(AuthenticationError);
    expect(isUnlocked()).toBe(false);
    expect(getState().user).toMatchObject({ existingUser: false, userLoggedIn: false });
    simulatedPhone.set({ isFileStorageFailing: false });
  });

  it('finds no tokens of a social login that was killed before its state was stored', async () => {
    await secureStorage.write('social-login-session', JSON.stringify({ refreshToken: 'from an earlier login' }));
    await restart();
    await restore();
    expect(await secureStorage.read('social-login-session')).toBeUndefined();
  });

  it('asks for a typed password when the phone cannot protect the stored one as requested', async () => {
    simulatedPhone.set({ owner: 'cancels' });
    await Authentication.newWalletAndKeychain(PASSWORD, { currentAuthType: BIOMETRIC });
    expect((await Authentication.getType()).currentAuthType).toBe(AuthenticationType.PASSWORD);
    expect(isUnlocked()).toBe(true);
  });
});

it('leaves no older copy of the vault that the old password opens', async () => {
  await restore();
  await fileStorage.write('damaged-before-migration', `${Engine.state.KeyringController.vault}`);
  const change = { oldPassword: PASSWORD, newPassword: 'battery staple', authType: AuthenticationType.PASSWORD };
  await Authentication.changePassword(change);
  expect(await fileStorage.list('damaged-')).toEqual([]);
});

describe('in a run that could not read the state of the social backup', () => {
  const restartUnread = async () => {
    await wallet.stop();
    const file = 'persist-SeedlessOnboardingController';
    await fileStorage.write(file, JSON.stringify({ vault: 'under the password of then' }));
    wallet = await startWalletWithoutFile(file);
  };

  it("changes no password: the backup's vault would keep the old one", async () => {
    await restore();
    await restartUnread();
    await Authentication.unlockWallet({ password: PASSWORD });
    const change = { oldPassword: PASSWORD, newPassword: 'battery staple', authType: AuthenticationType.PASSWORD };
    await expect(Authentication.changePassword(change)).rejects.toThrow('cannot be persisted');
    await Engine.context.KeyringController.verifyPassword(PASSWORD);
  });

  it('leaves nothing of it beside a new wallet, whose password can be changed', async () => {
    await restartUnread();
    await restore();
    const change = { oldPassword: PASSWORD, newPassword: 'battery staple', authType: AuthenticationType.PASSWORD };
    await Authentication.changePassword(change);
    await restart();
    expect(Engine.context.SeedlessOnboardingController.state.vault).toBeUndefined();
    await Authentication.unlockWallet({ password: 'battery staple' });
  });
});

it('reports after a password change whether the phone still opens the wallet without typing', async () => {
  await restore(BIOMETRIC);
  const change = (oldPassword: string, newPassword: string) =>
    Authentication.changePassword({ oldPassword, newPassword, authType: BIOMETRIC });
  expect(await change(PASSWORD, 'battery staple')).toBe(BIOMETRIC);
  simulatedPhone.set({ owner: 'cancels' });
  expect(await change('battery staple', PASSWORD)).toBe(AuthenticationType.PASSWORD);
  await restart();
  await Authentication.unlockWallet({ password: PASSWORD });
});

describe('erasing', () => {
  it('leaves a phone without a wallet, which begins like a new one', async () => {
    await restore(BIOMETRIC);
    await fileStorage.write('damaged-persist-KeyringController', `${Engine.state.KeyringController.vault}?`);
    openFastStorage('orders').set('last', 'of the old wallet');
    // Purchases of VORN are stored by the address that has made them.
    fastStorage.set('VORN_PURCHASE_V1:https://vorn.example 10 0xabc', '{}');
    const left = { walletAddress: '0xabc' } as TransactionPayLeftCheckout;
    Engine.context.TransactionPayController.updateLeftCheckouts(() => [left]);
    await Authentication.deleteWallet();
    expect(JSON.stringify(fastStorage.keys())).not.toContain('0xabc');
    expect(await fileStorage.list('damaged-')).toEqual([]);
    expect(openFastStorage('orders').keys()).toEqual([]);
    expect(await getVaultFromBackup()).toMatchObject({ success: false });
    expect(await SecureCredentialStore.getStoredType()).toBeUndefined();
    await restart();
    expect(Engine.context.KeyringController.state.vault).toBeUndefined();
    expect(Engine.context.AccountsController.listMultichainAccounts()).toEqual([]);
    expect(Engine.context.TransactionPayController.state.leftCheckouts).toEqual([]);
    expect([getState().user.existingUser, getState().onboarding.completedOnboarding]).toEqual([false, false]);
    await Authentication.newWalletAndKeychain('another', { currentAuthType: AuthenticationType.PASSWORD });
    expect(Engine.context.AccountsController.listMultichainAccounts()).toHaveLength(1);
  });

  it('runs every step, also after one that fails or cannot be loaded', async () => {
    await restore();
    const fail = () => {
      throw new Error('broken');
    };
    const [lastStep, lastToken] = [vi.fn(), vi.fn()];
    const steps = { unloadable: fail, failing: () => async () => fail(), ...RESET_TABLES.steps, last: () => lastStep };
    gatherTables({ reset: () => ({ steps, providerTokens: { failing: () => fail, last: () => lastToken } }) });
    await Authentication.deleteWallet();
    expect(Engine.context.KeyringController.state.vault).toBeUndefined();
    expect(lastStep).toHaveBeenCalledOnce();
    expect(lastToken).toHaveBeenCalledOnce();
  });

  it('erases keys and password although a step, a provider and a controller never end', async () => {
    await restore(BIOMETRIC);
    const hang = () => new Promise<never>(() => undefined);
    vi.spyOn(Engine.context.AssetsController, 'resetState').mockImplementation(hang);
    const clearLogs = vi.spyOn(Engine.context.LoggingController, 'clear');
    const steps = { first: () => hang, ...RESET_TABLES.steps };
    gatherTables({ reset: () => ({ steps, providerTokens: { silent: () => hang } }) });
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
    onTestFinished(() => void vi.useRealTimers());

    const erased = vi.fn();
    void Authentication.deleteWallet().then(erased);
    await vi.waitFor(async () => {
      await vi.advanceTimersByTimeAsync(RESET_LIMIT_MS);
      expect(erased).toHaveBeenCalled();
    }, 30_000);
    expect(Engine.context.KeyringController.state.vault).toBeUndefined();
    expect(await SecureCredentialStore.getStoredType()).toBeUndefined();
    expect(clearLogs).toHaveBeenCalledOnce();
  });

  it('does not report success when the password is still stored', async () => {
    await restore(BIOMETRIC);
    simulatedPhone.set({ secureStorageError: 'failed' });
    await expect(Authentication.deleteWallet()).rejects.toThrow();
    await expect(Authentication.resetWalletState()).resolves.toBeUndefined();
    expect(Engine.disableAutomaticVaultBackup).toBe(false);
  });
});

describe('the choice of a type', () => {
  const { BIOMETRY_CHOICE_DISABLED, PASSCODE_DISABLED, TRUE } = StorageKeyNames;

  it.each([
    { flags: [], stored: BIOMETRIC, switched: BIOMETRIC },
    { flags: [BIOMETRY_CHOICE_DISABLED], stored: PASSCODE, switched: PASSCODE },
    { flags: [PASSCODE_DISABLED], stored: BIOMETRIC, switched: BIOMETRIC },
    { flags: [BIOMETRY_CHOICE_DISABLED, PASSCODE_DISABLED], stored: 'password', switched: BIOMETRIC },
    { flags: [], hasBiometry: false, stored: 'password', switched: 'password' },
    { flags: [], remembers: true, stored: REMEMBER_ME, switched: REMEMBER_ME },
  ])('is $stored, or $switched by the switches, with $flags', async (given) => {
    const { flags, hasBiometry = true, remembers = false, stored, switched } = given;
    await SecureCredentialStore.setGenericPassword(PASSWORD, REMEMBER_ME);
    simulatedPhone.set({ isBiometricsEnrolled: hasBiometry });
    for (const flag of flags) await KeyValueStorage.setItem(flag, TRUE);
    wallet.store.dispatch(setExistingUser(true));
    wallet.store.dispatch(setAllowLoginWithRememberMe(remembers));
    expect((await Authentication.checkAuthenticationMethod()).currentAuthType).toBe(stored);
    expect((await Authentication.componentAuthenticationType(true, true)).currentAuthType).toBe(switched);
    expect((await Authentication.componentAuthenticationType(false, false)).currentAuthType).toBe('password');
  });

  it('changes only after the owner has proved who they are', async () => {
    await restore();
    const change = (password?: string) => Authentication.updateAuthPreference({ authType: BIOMETRIC, password });
    await expect(change('wrong')).rejects.toThrow('Decrypt failed');
    expect(alerts.getShown()?.title).toBe(strings('app_settings.invalid_password'));
    await expect(change()).rejects.toThrow('PASSWORD_NOT_SET_WITH_BIOMETRICS');
    expect((await Authentication.getType()).currentAuthType).toBe(AuthenticationType.PASSWORD);
    await change(PASSWORD);
    expect((await Authentication.getType()).currentAuthType).toBe(BIOMETRIC);
    await Authentication.reauthenticate();
    simulatedPhone.set({ owner: 'cancels' });
    await expect(Authentication.storePassword(PASSWORD, PASSCODE)).rejects.toThrow(AuthenticationError);
    expect((await Authentication.getType()).currentAuthType).toBe(BIOMETRIC);
  });
});

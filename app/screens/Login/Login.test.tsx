import type { AuthenticationOptions, AuthenticationResponse } from '@nembra/passkey-controller';
import { testWallets } from 'local-world/wallets';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Authentication, AuthenticationType } from '~/core/Authentication';
import { clearAllVaultBackups, getVaultFromBackup } from '~/core/BackupVault';
import { encryptorFactory } from '~/core/Encryptor';
import { EngineHolder } from '~/core/Engine/holder';
import { SecureCredentialStore } from '~/core/SecureCredentialStore';
import { importNewSecretRecoveryPhrase } from '~/core/Wallets';
import { RouteNames } from '~/navigation/routes';
import { fileStorage } from '~/platform/file-storage';
import { passkeys } from '~/platform/passkeys';
import { simulatedPhone } from '~/platform/simulated-phone';
import { selectSelectedAccountGroupInternalAccounts } from '~/selectors/accountTreeController';
import { MIGRATION_ERROR_HAPPENED } from '~/store/migrations';
import { expectRoute, getRouteName } from '~/test/currentRoute';
import { renderApp, submitPassword } from '~/test/renderApp';
import { installWallet } from '~/test/startWallet';
import { analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { LoginViewSelectors as IDs, ForgotPasswordModalSelectorsIDs as ResetIDs } from './testIds';

const { password, addresses } = testWallets.funded;
const { LOGIN } = RouteNames.ONBOARDING;
const { RESTORE_WALLET, WALLET_RESTORED, WALLET_RESET_NEEDED } = RouteNames.VAULT_RECOVERY;

const error = page.getByTestId(IDs.PASSWORD_ERROR);
const fingerprint = page.getByTestId(IDs.DEVICE_AUTHENTICATION_ICON);
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const keepBehindFingerprint = () => SecureCredentialStore.setGenericPassword(password, AuthenticationType.BIOMETRIC);

beforeEach(() => installWallet(testWallets.funded));
afterEach(() => vi.restoreAllMocks());

it('rejects a wrong password without an error report, and opens with the right one', async () => {
  const { store } = await renderApp();
  await expectRoute(LOGIN);
  const report = vi.spyOn(AppLogger, 'error');
  await submitPassword('not the password');
  await expect.element(error).toHaveTextContent('Incorrect password');
  await expect.element(page.getByTestId(IDs.PASSWORD_INPUT)).toHaveValue('');
  expect(report).not.toHaveBeenCalledWith(expect.anything(), 'Failed to unlock');
  expect(EngineHolder.isUnlocked).toBe(false);

  await submitPassword(password);
  await expectRoute(RouteNames.WALLET_VIEW);
  await expect.poll(() => selectSelectedAccountGroupInternalAccounts(store.getState())[0]?.address).toBe(addresses[0]);
});

it('has its password field in sight on a small phone with doubled text', async () => {
  document.documentElement.style.fontSize = '32px';
  await page.viewport(360, 640);
  await renderApp();
  await expect.element(page.getByTestId(IDs.PASSWORD_INPUT)).toBeInViewport({ ratio: 0.9 });
  await expect.element(page.getByRole('switch')).toBeInTheDocument();
});

it('opens a wallet with a social login even if the check for a newer password gets no answer', async () => {
  await fileStorage.write('persist-SeedlessOnboardingController', JSON.stringify({ vault: 'encrypted' }));
  await renderApp();
  await expectRoute(LOGIN);
  const { SeedlessOnboardingController } = EngineHolder.context;
  vi.spyOn(SeedlessOnboardingController, 'checkIsPasswordOutdated').mockReturnValue(new Promise(() => undefined));
  await submitPassword(password);
  await expectRoute(RouteNames.WALLET_VIEW);
});

it.each([true, false])('offers "remember me" to users who had it, and saves the answer %s', async (isWanted) => {
  await SecureCredentialStore.setGenericPassword(password, AuthenticationType.REMEMBER_ME);
  await SecureCredentialStore.forgetRememberedPassword();
  await renderApp();
  const rememberMe = page.getByRole('switch', { name: 'Remember me' });
  await expect.element(rememberMe).not.toBeChecked();
  if (isWanted) await rememberMe.click();
  await submitPassword(password);
  await expectRoute(RouteNames.WALLET_VIEW);
  const type = isWanted ? AuthenticationType.REMEMBER_ME : AuthenticationType.PASSWORD;
  expect([await SecureCredentialStore.getStoredType(), (await Authentication.getType()).currentAuthType]).toEqual([
    isWanted ? type : undefined,
    type,
  ]);
});

it.each([false, true])('reports a failed migration and continues to the login; its flag stays: %s', async (stays) => {
  await fileStorage.write(MIGRATION_ERROR_HAPPENED, 'true');
  await renderApp();
  await expectRoute(RouteNames.VAULT_RECOVERY.MIGRATION_ERROR);
  if (stays) vi.spyOn(fileStorage, 'remove').mockRejectedValueOnce(new Error('No disk'));
  await press('Continue');
  await expectRoute(LOGIN);
  expect((await fileStorage.list()).includes(MIGRATION_ERROR_HAPPENED)).toBe(stays);
});

describe('the fingerprint', () => {
  it('is switched on with a login, and opens the wallet at the next start', async () => {
    const first = await renderApp();
    await page.getByRole('switch').click();
    await submitPassword(password);
    await expectRoute(RouteNames.WALLET_VIEW);
    await first.stop();

    await renderApp();
    await expect.poll(() => EngineHolder.isUnlocked).toBe(true);
    await expectRoute(RouteNames.WALLET_VIEW);
  });

  it('shows no message for a cancelled prompt, reports a lockout, and opens when the fingerprint is accepted', async () => {
    await keepBehindFingerprint();
    simulatedPhone.set({ owner: 'cancels' });
    await renderApp();
    await expectRoute(LOGIN);
    const release = vi.spyOn(SecureCredentialStore, 'getGenericPassword');
    await fingerprint.click();
    await expect.poll(() => release.mock.settledResults[0]?.type).toBe('rejected');
    await expect.element(fingerprint).toBeEnabled();
    await expect.element(error).not.toBeInTheDocument();

    simulatedPhone.set({ owner: 'refuses' });
    await fingerprint.click();
    await expect.element(error).toHaveTextContent('Too many attempts');
    expect(EngineHolder.isUnlocked).toBe(false);

    simulatedPhone.set({ owner: 'accepts' });
    await fingerprint.click();
    await expectRoute(RouteNames.WALLET_VIEW);
  });

  it('stays on as its switch says, though a password changed elsewhere has replaced the stored one', async () => {
    await keepBehindFingerprint();
    simulatedPhone.set({ owner: 'cancels' });
    await renderApp();
    await expect.element(page.getByRole('switch')).toBeChecked();
    const openVault = Authentication.loginVaultCreation.bind(Authentication);
    vi.spyOn(Authentication, 'loginVaultCreation').mockImplementationOnce(async (typed) => {
      await openVault(typed);
      await Authentication.resetPassword();
    });
    simulatedPhone.set({ owner: 'accepts' });
    await submitPassword(password);
    await expectRoute(RouteNames.WALLET_VIEW);
    expect(await SecureCredentialStore.getStoredType()).toBe(AuthenticationType.BIOMETRIC);
  });

  it('is not offered by a phone that has no fingerprint sensor', async () => {
    simulatedPhone.set({ biometricKinds: [], isPasscodeSet: false });
    await renderApp();
    await submitPassword('not the password');
    await expect.element(error).toBeVisible();
    await expect.element(page.getByRole('switch')).not.toBeInTheDocument();
    await expect.element(fingerprint).not.toBeInTheDocument();
  });

  it('is not replaced by the screen lock once no finger is enrolled any more', async () => {
    await keepBehindFingerprint();
    simulatedPhone.set({ isBiometricsEnrolled: false });
    await renderApp();
    await expect.element(page.getByRole('switch', { name: 'Unlock with screen lock' })).not.toBeChecked();
    await expect.element(fingerprint).not.toBeInTheDocument();
    await page.getByTestId(IDs.RESET_WALLET).click();
    await expect.element(page.getByTestId(ResetIDs.DESCRIPTION)).toBeVisible();
    await expect.element(page.getByTestId(ResetIDs.UNLOCK_BUTTON)).not.toBeInTheDocument();
  });
});

describe('a damaged vault', () => {
  beforeEach(() => fileStorage.write('persist-KeyringController', JSON.stringify({ vault: '{"data":"cut of' })));

  it('is restored from its backup, for the right password only', async () => {
    const { store } = await renderApp();
    await submitPassword('not the password');
    await expect.element(error).toHaveTextContent('Incorrect password');
    await submitPassword(password);
    await expectRoute(RESTORE_WALLET);
    await press('Restore wallet');
    await expectRoute(WALLET_RESTORED);
    await press('Continue');
    await submitPassword(password);
    await expectRoute(RouteNames.WALLET_VIEW);
    await expect
      .poll(() => selectSelectedAccountGroupInternalAccounts(store.getState())[0]?.address)
      .toBe(addresses[0]);
  });

  async function damageLetterOf(member: string): Promise<void> {
    const { vault: backup } = (await getVaultFromBackup()) as { vault: string };
    const vault = JSON.parse(backup);
    vault[member] = (vault[member][0] === 'A' ? 'B' : 'A') + vault[member].slice(1);
    await fileStorage.write('persist-KeyringController', JSON.stringify({ vault: JSON.stringify(vault) }));
  }

  it.each(['cipher', 'iv', 'salt'])('opens by itself if only one letter of its %s has changed', async (member) => {
    await damageLetterOf(member);
    await renderApp();
    await submitPassword('not the password');
    await expect.element(error).toHaveTextContent('Incorrect password');
    await submitPassword(password);
    await expectRoute(RouteNames.WALLET_VIEW);
  });

  it('does not restore an older password from an outdated backup', async () => {
    const vault = await encryptorFactory(1).encrypt('the new password', []);
    await fileStorage.write('persist-KeyringController', JSON.stringify({ vault }));
    await renderApp();
    await submitPassword(password);
    await expect.element(error).toHaveTextContent('Incorrect password');
    expect(getRouteName()).toBe(LOGIN);
  });

  it('is detected with the password that the fingerprint released, and ends at the reset if the backup is lost', async () => {
    await keepBehindFingerprint();
    await renderApp();
    await fingerprint.click();
    await expectRoute(RESTORE_WALLET);
    await clearAllVaultBackups();
    await press('Restore wallet');
    await expectRoute(WALLET_RESET_NEEDED);
    await press('Try again');
    await expectRoute(RESTORE_WALLET);
  });

  it.each([
    { what: 'cannot be read', prepare: async () => undefined },
    { what: 'has one changed letter', prepare: () => damageLetterOf('cipher') },
  ])('that $what and has no backup is named as the reason, not the password', async ({ prepare }) => {
    await prepare();
    await clearAllVaultBackups();
    await renderApp();
    await submitPassword(password);
    await expect.element(error).toHaveTextContent('erase this wallet and import it from your recovery phrase');
    expect(getRouteName()).toBe(LOGIN);
  });

  it.each([
    { what: 'only its checksum has a changed letter', vault: undefined },
    { what: 'only the vault of its social login is damaged', vault: 'encrypted' },
  ])('is not the reason for a wrong password if $what', async ({ vault }) => {
    await damageLetterOf('checksum');
    await clearAllVaultBackups();
    if (vault) await fileStorage.write('persist-SeedlessOnboardingController', JSON.stringify({ vault }));
    await renderApp();
    await submitPassword('not the password');
    await expect.element(error).toHaveTextContent('Incorrect password');
    await submitPassword(password);
    await expectRoute(RouteNames.WALLET_VIEW);
  });

  it('is not told as a wrong password to users who have used their passkey', async () => {
    await renderApp();
    await expectRoute(LOGIN);
    const { PasskeyController } = EngineHolder.context;
    Object(PasskeyController).update(() => ({ passkeyRecord: {} }));
    vi.spyOn(PasskeyController, 'generateAuthenticationOptions').mockReturnValue({} as AuthenticationOptions);
    vi.spyOn(passkeys, 'get').mockResolvedValue({} as AuthenticationResponse);
    vi.spyOn(PasskeyController, 'unlockWithPasskey').mockImplementation(async () => {
      const { exportedKeyString } = await encryptorFactory(1).encryptWithDetail(password, []);
      await EngineHolder.context.KeyringController.submitEncryptionKey(exportedKeyString);
    });
    await page.getByTestId('use-passkey-button').click();
    await expect.element(error).toHaveTextContent("Your passkey didn't open the wallet. Use your password.");
  });
});

describe('the reset', () => {
  async function goToLastQuestion(): Promise<void> {
    await page.getByTestId(IDs.RESET_WALLET).click();
    await page.getByTestId(ResetIDs.RESET_WALLET_BUTTON).click();
  }

  it('erases only after the confirmation, even offline or if the tracking fails', async () => {
    simulatedPhone.set({ isOnline: false });
    const { store } = await renderApp();
    await goToLastQuestion();
    await page.getByTestId(ResetIDs.CANCEL_BUTTON).click();
    await expectRoute(LOGIN);
    expect(EngineHolder.state.KeyringController.vault).toBeDefined();

    await goToLastQuestion();
    const { trackEvent } = analytics;
    vi.spyOn(analytics, 'trackEvent').mockImplementation((event) => {
      if (/reset/i.test(event.name)) throw new Error('No tracking');
      trackEvent(event);
    });
    await page.getByTestId(ResetIDs.YES_RESET_WALLET_BUTTON).click();
    await expect.element(page.getByTestId(IDs.CONTAINER)).not.toBeInTheDocument();
    await expect.element(page.getByText('Your wallet was erased from this phone.')).toBeVisible();
    expect(store.getState().user.existingUser).toBe(false);
    expect(await fileStorage.read('persist-KeyringController')).not.toContain('vault');
    expect(await fileStorage.list()).not.toContain('VAULT_BACKUP');
  });

  it('names the social login only if there is one', async () => {
    await fileStorage.write('persist-SeedlessOnboardingController', JSON.stringify({ vault: 'encrypted' }));
    await renderApp();
    await goToLastQuestion();
    await expect.element(page.getByText(/either your social login and this wallet's password/)).toBeVisible();
  });

  it('says that each of several recovery phrases is needed', async () => {
    await renderApp();
    await submitPassword(password);
    await expectRoute(RouteNames.WALLET_VIEW);
    await importNewSecretRecoveryPhrase(testWallets.new.recoveryPhrase);
    await Authentication.lockApp();
    await goToLastQuestion();
    const warning = page.getByText(/Without your recovery phrase.*You have several recovery phrases/);
    await expect.element(warning).toBeVisible();
  });

  it('reports that the keys could not be erased', async () => {
    await renderApp();
    await goToLastQuestion();
    simulatedPhone.set({ isFileStorageFailing: true });
    await page.getByTestId(ResetIDs.YES_RESET_WALLET_BUTTON).click();
    await expect.element(page.getByText("couldn't be erased")).toBeVisible();
    simulatedPhone.set({ isFileStorageFailing: false });
    expect(getRouteName()).toBe(RouteNames.MODAL.DELETE_WALLET);
  });
});

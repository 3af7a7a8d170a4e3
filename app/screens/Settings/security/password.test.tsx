/*
 * Runs the password screens in a real browser against a simulated phone and a virtual passkey
 * device. The tests cover the ways to prove the present password, by typing, fingerprint or
 * passkey, and what a change does to the stored credentials. Most of them sign in, store a
 * credential of some type and open a settings screen directly; chooseNewPassword then completes
 * the second step where a test needs it. Several waits stand before a lock or before a check that
 * something is absent, and removing them would let a test pass or fail too early.
 */
import { SeedlessOnboardingControllerErrorMessage } from '@nembra/seedless-onboarding-controller';
import { testWallets } from 'local-world/wallets';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { setLockTime } from '~/actions/settings';
import { Authentication, AuthenticationType } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { SecureCredentialStore } from '~/core/SecureCredentialStore';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { simulatedPhone } from '~/platform/simulated-phone';
import { ForgotPasswordModalSelectorsIDs as Forgot, LoginViewSelectors as Login } from '~/screens/Login/testIds';
import { ChoosePasswordSelectorsIDs as New } from '~/screens/Onboarding/testIds';
import { expectRoute, getRouteName } from '~/test/currentRoute';
import { button, press } from '~/test/gestures';
import { renderApp, renderSignedInApp, submitPassword } from '~/test/renderApp';
import { installWallet } from '~/test/startWallet';
import { SecurityPrivacyViewSelectorsIDs as Security } from '../testIds';

const { password } = testWallets.new;
/**
 * Three different passwords are in play, so that an outdated one can be told from the one in
 * force.
 */
const [SECOND, THIRD] = ['a second password', 'a third password'];

// Chromium's debugging interface for simulated passkeys, whose types are not available here.
const chromium = () =>
  cdp() as unknown as { send(method: string, params?: object): Promise<{ authenticatorId: string }> };

// Gives each test its own authenticator and removes it afterwards, so no passkey is left for the
// next test. It verifies its user without a prompt, and it supports the PRF extension, through
// which a passkey can yield a secret.
beforeEach(async () => {
  await chromium().send('WebAuthn.enable');
  const { authenticatorId } = await chromium().send('WebAuthn.addVirtualAuthenticator', {
    options: {
      protocol: 'ctap2',
      ctap2Version: 'ctap2_1',
      transport: 'internal',
      hasResidentKey: true,
      hasUserVerification: true,
      isUserVerified: true,
      hasPrf: true,
    },
  });
  onTestFinished(async () => {
    await chromium().send('WebAuthn.removeVirtualAuthenticator', { authenticatorId });
  });
});

/**
 * Goes straight to the screen without pressing through the menus. Before the app is rendered there
 * may be no navigation, and the call then does nothing.
 */
const openSettings = (screen: string) =>
  NavigationHolder.navigation?.navigate(RouteNames.SETTINGS_VIEW, { screen } as never);

/**
 * Expects the step for the new password to be open, which means that the present one has been
 * accepted. It returns after the last click, while the change may still be running, so callers
 * wait for a route, a text or a state afterwards.
 */
async function chooseNewPassword(next: string): Promise<void> {
  await page.getByTestId(New.NEW_PASSWORD_INPUT_ID).fill(next);
  await page.getByTestId(New.CONFIRM_PASSWORD_INPUT_ID).fill(next);
  await page.getByTestId(New.I_UNDERSTAND_CHECKBOX_ID).click();
  await press(New.SUBMIT_BUTTON_ID);
  await page.getByRole('dialog').getByRole('button', { name: 'Change password' }).click();
}

it('leads from a forgotten password to the choice of a new one with a single fingerprint', async () => {
  await installWallet(testWallets.new);
  await SecureCredentialStore.setGenericPassword(password, AuthenticationType.BIOMETRIC);
  // The refusal keeps the stored password from opening the wallet at the start, so the login
  // screen stays for the next press.
  simulatedPhone.set({ owner: 'cancels' });
  await renderApp();
  await press(Login.RESET_WALLET);
  // From here on the owner agrees once, and the test goes directly from the unlock button to the
  // new password.
  simulatedPhone.set({ owner: 'accepts' });
  await press(Forgot.UNLOCK_BUTTON);
  await chooseNewPassword(SECOND);
  await expectRoute(RouteNames.WALLET_VIEW);
  // Locks the wallet to prove that the new password opens it, and not merely that the route
  // changed.
  await Authentication.lockApp();
  await submitPassword(SECOND);
  await expectRoute(RouteNames.WALLET_VIEW);
});

it('takes the fingerprint in place of the present password', async () => {
  await renderSignedInApp(testWallets.new);
  await Authentication.storePassword(password, AuthenticationType.BIOMETRIC);
  openSettings(RouteNames.SETTINGS.CHANGE_PASSWORD);
  const useFingerprint = page.getByTestId(Security.CONFIRM_WITH_DEVICE_BUTTON);
  simulatedPhone.set({ owner: 'cancels' });
  // A wrong text is in the field on purpose: the fingerprint has to work without checking it.
  await page.getByTestId(Security.CURRENT_PASSWORD_INPUT).fill('not the password');
  await useFingerprint.click();
  // Waits until the cancelled attempt is over. The next line checks for absence and would
  // otherwise pass before a warning could appear.
  await expect.element(useFingerprint).toBeEnabled();
  // Cancelling is not a wrong password, so no warning may be shown.
  await expect.element(page.getByTestId(Security.CURRENT_PASSWORD_WARNING)).not.toBeInTheDocument();
  simulatedPhone.set({ owner: 'accepts' });
  await useFingerprint.click();
  await expect.element(page.getByTestId(New.NEW_PASSWORD_INPUT_ID)).toBeVisible();
});

it('asks for the present password again after a lock', async () => {
  const { store } = await renderSignedInApp(testWallets.new);
  // Lets the wallet open again later without typing, as the test enters no password after the
  // lock.
  await Authentication.storePassword(password, AuthenticationType.BIOMETRIC);
  openSettings(RouteNames.SETTINGS.CHANGE_PASSWORD);
  await page.getByTestId(Security.CURRENT_PASSWORD_INPUT).fill(password);
  await page.getByTestId(Security.CONFIRM_CURRENT_BUTTON).click();
  await expect.element(page.getByTestId(New.NEW_PASSWORD_INPUT_ID)).toBeVisible();
  // With a lock time of 0, going to the background locks at once.
  store.dispatch(setLockTime(0));
  simulatedPhone.set({ appPhase: 'background' });
  // Waits for the lock before the app returns; otherwise the next poll could see the wallet still
  // open from before and prove nothing.
  await expect.poll(() => Engine.context.KeyringController.isUnlocked()).toBe(false);
  simulatedPhone.set({ appPhase: 'active' });
  await expect.poll(() => Engine.context.KeyringController.isUnlocked()).toBe(true);
  await expectRoute(RouteNames.SETTINGS.CHANGE_PASSWORD);
  // The route is the same as before the lock, but the earlier confirmation no longer counts: the
  // screen is back at its first step.
  await expect.element(page.getByTestId(Security.CURRENT_PASSWORD_INPUT)).toBeVisible();
});

it('names an ended social login as the reason for an unchanged password', async () => {
  await renderSignedInApp(testWallets.new);
  // The reason sits in the cause of another error, so the screen has to look below the outer
  // message.
  const ended = new Error(SeedlessOnboardingControllerErrorMessage.InvalidRefreshToken);
  const change = vi
    .spyOn(Authentication, 'changePassword')
    .mockRejectedValue(new Error('Not changed', { cause: ended }));
  // The spy sits on the shared Authentication object and would otherwise make later tests fail.
  onTestFinished(() => change.mockRestore());
  openSettings(RouteNames.SETTINGS.CHANGE_PASSWORD);
  await page.getByTestId(Security.CURRENT_PASSWORD_INPUT).fill(password);
  await page.getByTestId(Security.CONFIRM_CURRENT_BUTTON).click();
  await chooseNewPassword(SECOND);
  await expect.element(page.getByText('Your login has ended.')).toBeVisible();
});

it('asks for the typed password if the phone releases the stored one to everybody', async () => {
  await renderSignedInApp(testWallets.new);
  // Under this type the password can be read without a check, so releasing it proves nothing about
  // who holds the phone.
  await Authentication.storePassword(password, AuthenticationType.REMEMBER_ME);
  openSettings(RouteNames.SETTINGS.CHANGE_PASSWORD);
  await expect.element(page.getByTestId(Security.CURRENT_PASSWORD_INPUT)).toBeVisible();
  await page.getByTestId(Security.CURRENT_PASSWORD_INPUT).click();
  // Submits the empty field, which must neither confirm nor fall back on the stored password.
  await userEvent.keyboard('{Enter}');
  // Waits for a possible attempt to end, so that the two checks for absence look at a settled
  // screen.
  await expect.element(page.getByTestId(Security.CONFIRM_CURRENT_BUTTON)).not.toHaveAttribute('aria-busy', 'true');
  await expect.element(page.getByTestId(Security.CONFIRM_WITH_DEVICE_BUTTON)).not.toBeInTheDocument();
  await expect.element(page.getByTestId(New.NEW_PASSWORD_INPUT_ID)).not.toBeInTheDocument();
});

const usePasskey = () => button('Use passkey').click();
/**
 * Reads the controller and not the switch, so it can be polled from whichever screen is open.
 */
const isEnrolled = () => Engine.context.PasskeyController.isPasskeyEnrolled();

it('opens the wallet with a passkey, which survives a password change made with it', async () => {
  await renderSignedInApp(testWallets.new);
  openSettings(RouteNames.SETTINGS.SECURITY_SETTINGS);
  await page.getByTestId(Security.PASSKEY_TOGGLE).click();
  await page.getByTestId(Security.PASSKEY_PASSWORD_INPUT).fill(password);
  await press(Security.PASSKEY_CONFIRM_BUTTON);
  // Enrolment ends after the press; leaving the screen earlier could start the change without a
  // passkey.
  await expect.poll(isEnrolled).toBe(true);

  openSettings(RouteNames.SETTINGS.CHANGE_PASSWORD);
  // Stands in for the present password, which is not typed in this first change.
  await usePasskey();
  await chooseNewPassword(SECOND);
  // Returning to the settings shows that the change is complete, so the lock cannot interrupt it.
  await expectRoute(RouteNames.SETTINGS.SECURITY_SETTINGS);
  await Authentication.lockApp();
  // The passkey was added under the first password and now opens a wallet whose password is
  // SECOND.
  await usePasskey();
  await expectRoute(RouteNames.WALLET_VIEW);

  // Changing the password by typing the old one replaces the key, so the passkey stops working.
  openSettings(RouteNames.SETTINGS.CHANGE_PASSWORD);
  // This is the first password, which the change above has replaced, so the screen must refuse it.
  await page.getByTestId(Security.CURRENT_PASSWORD_INPUT).fill(password);
  await press(Security.CONFIRM_CURRENT_BUTTON);
  await expect.element(page.getByTestId(Security.CURRENT_PASSWORD_WARNING)).toBeVisible();
  await page.getByTestId(Security.CURRENT_PASSWORD_INPUT).fill(SECOND);
  await press(Security.CONFIRM_CURRENT_BUTTON);
  await chooseNewPassword(THIRD);
  await expect.poll(isEnrolled).toBe(false);
  // The new password is still being stored until the screen closes.
  await expect.poll(getRouteName).not.toBe(RouteNames.SETTINGS.CHANGE_PASSWORD);
  await Authentication.lockApp();
  // SECOND was valid until the last change and has to fail now; THIRD then opens the wallet.
  await submitPassword(SECOND);
  await expect.element(page.getByTestId(Login.PASSWORD_ERROR)).toBeVisible();
  await submitPassword(THIRD);
  await expectRoute(RouteNames.WALLET_VIEW);
});

/*
 * Unlocks the wallet by password or through the phone, or resets it. The choice between submit and
 * unlock depends on the expected outcome: unlock waits for the screen to go, while submit returns
 * after the click.
 */
import type { Page } from 'playwright-core';
import { ForgotPasswordModalSelectorsIDs as Forgot, LoginViewSelectors } from '~/screens/Login/testIds';

export function loginScreen(page: Page) {
  const screen = page.getByTestId(LoginViewSelectors.CONTAINER);

  // Use this for a wrong password and then readError; unlock would wait for a closing that does
  // not come.
  async function submit(password: string): Promise<void> {
    await page.getByTestId(LoginViewSelectors.PASSWORD_INPUT).fill(password);
    await page.getByTestId(LoginViewSelectors.LOGIN_BUTTON_ID).click();
  }

  return {
    waitFor: () => screen.waitFor(),
    submit,
    /** Resolves when the login screen has closed. */
    async unlock(password: string): Promise<void> {
      await submit(password);
      await screen.waitFor({ state: 'detached' });
    },
    readError: () => page.getByTestId(LoginViewSelectors.PASSWORD_ERROR).innerText(),
    /** Erases the wallet, as a user does after forgetting the password. */
    async resetWallet(): Promise<void> {
      await page.getByTestId(LoginViewSelectors.RESET_WALLET).click();
      await page.getByTestId(Forgot.RESET_WALLET_BUTTON).click();
      await page.getByTestId(Forgot.YES_RESET_WALLET_BUTTON).click();
    },
    // Flips the current state, so the result depends on how the switch stood before.
    toggleBiometrics: () => page.getByTestId(LoginViewSelectors.BIOMETRIC_SWITCH).getByRole('switch').click(),
    askPhone: () => page.getByTestId(LoginViewSelectors.DEVICE_AUTHENTICATION_ICON).click(),
  };
}

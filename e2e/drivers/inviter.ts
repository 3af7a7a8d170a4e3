/*
 * Drives the question for an inviter and the registration that can follow later. Both flows share
 * the address field and its error but have their own submit and skip buttons, which either brings
 * together.
 */
import type { Page } from 'playwright-core';
import { VornRegistrationSelectorsIDs as Registration } from '~/components/UI/VornRegistration/testIds';
import { ChoosePasswordSelectorsIDs as IDs } from '~/screens/Onboarding/testIds';

/** The screen that asks for the inviter, for a new wallet or at a later registration. */
export function inviterScreen(page: Page) {
  // Finds whichever of the two buttons is on the page. They must not both be present, as a click
  // on two matches fails.
  const either = (ofNewWallet: string, ofRegistration: string) =>
    page.getByTestId(ofNewWallet).or(page.getByTestId(ofRegistration));
  return {
    fill: (address: string) => page.getByTestId(IDs.INVITER_WALLET_INPUT_ID).fill(address),
    scan: () => page.getByTestId(IDs.INVITER_WALLET_SCAN_BUTTON_ID).click(),
    submit: () => either(IDs.INVITER_SUBMIT_BUTTON_ID, Registration.SUBMIT_BUTTON).click(),
    skip: () => either(IDs.INVITER_SKIP_BUTTON_ID, Registration.WITHOUT_INVITER_BUTTON).click(),
    readError: () => page.getByTestId(IDs.INVITER_WALLET_ERROR_ID).innerText(),
    // Waits for the retry button, which stands for the state in which the inviter policy could not
    // be determined.
    waitForUnknownRules: () => page.getByTestId(IDs.INVITER_POLICY_RETRY_BUTTON_ID).waitFor(),
  };
}

export function vornRegistrationScreen(page: Page) {
  return {
    openFromHome: () => page.getByTestId(Registration.NOTICE).getByRole('button', { name: 'Continue' }).click(),
    readSummary: () => page.getByTestId(Registration.SUMMARY).innerText(),
    close: () => page.getByRole('button', { name: 'Done' }).click(),
  };
}

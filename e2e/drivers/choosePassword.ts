/*
 * Fills in the form for a new password. The ids are a parameter, so the import flow can reuse
 * these steps with its own; fill leaves the form ready for submit.
 */
import type { Page } from 'playwright-core';
import { ChoosePasswordSelectorsIDs, type PasswordStepIDs } from '~/screens/Onboarding/testIds';

export function choosePasswordScreen(page: Page, IDs: PasswordStepIDs = ChoosePasswordSelectorsIDs) {
  return {
    /** With `usesDevice`, the phone can unlock the wallet too, for example by fingerprint. */
    async fill(password: string, { usesDevice = false } = {}): Promise<void> {
      await page.getByTestId(IDs.NEW_PASSWORD_INPUT_ID).fill(password);
      await page.getByTestId(IDs.CONFIRM_PASSWORD_INPUT_ID).fill(password);
      await page.getByTestId(IDs.I_UNDERSTAND_CHECKBOX_ID).click();
      const deviceSwitch = page.getByTestId(IDs.DEVICE_SWITCH_ID).getByRole('switch');
      // A click flips the switch, so this counts on it being on at first. Where no switch is
      // visible, the step is skipped.
      if (!usesDevice && (await deviceSwitch.isVisible())) await deviceSwitch.click();
    },
    submit: () => page.getByTestId(IDs.SUBMIT_BUTTON_ID).click(),
  };
}

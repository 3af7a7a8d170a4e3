/*
 * Opens the menu, chooses an entry by its key, or locks the wallet. The lock entry also serves as
 * the sign that the menu is showing.
 */
import type { Page } from 'playwright-core';
import { AccountsMenuSelectorsIDs as IDs } from '~/screens/Menu/testIds';
import { CommonSelectorsText } from '../support/commonTexts';

export function menuScreen(page: Page) {
  return {
    /** Call it on the wallet tab. */
    open: () => page.getByTestId(IDs.OPEN_BUTTON).click(),
    waitFor: () => page.getByTestId(IDs.LOCK).waitFor(),
    choose: (entry: keyof typeof IDs) => page.getByTestId(IDs[entry]).click(),
    async lock(): Promise<void> {
      await page.getByTestId(IDs.LOCK).click();
      // Locking takes effect only after this dialog is accepted; the search is limited to the
      // dialog.
      await page.getByRole('alertdialog').getByRole('button', { name: CommonSelectorsText.YES_ALERT_BUTTON }).click();
    },
  };
}

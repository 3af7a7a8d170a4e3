/*
 * Enters a recovery phrase when a wallet is imported: in one go, key by key, word by word, from
 * the clipboard or by scanning. After goOn, the password step is driven by the shared password
 * form under its import ids.
 */
import type { Page } from 'playwright-core';
import { SrpInputGridSelectorsIDs as Grid } from '~/components/UI/RecoveryPhrase/testIds';
import { ImportFromSeedSelectorsIDs as IDs, ImportPasswordStepIDs } from '~/screens/Onboarding/testIds';
import { choosePasswordScreen } from './choosePassword';

export function importPhraseScreen(page: Page) {
  return {
    /** Pastes the whole phrase into the field. */
    fill: (text: string) => page.getByTestId(Grid.FIRST_INPUT).fill(text),
    /** Types the phrase key by key. */
    async type(text: string): Promise<void> {
      await page.getByTestId(Grid.FIRST_INPUT).click();
      // Keys go to whichever element has the focus, so the click before this is needed.
      await page.keyboard.type(text);
    },
    // The index is appended to the id unchanged, with no shift: 3 addresses the field whose id
    // ends in 3.
    fillWord: (index: number, word: string) => page.getByTestId(`${Grid.FIELD}${index}`).fill(word),
    paste: () => page.getByTestId(IDs.PASTE_BUTTON_ID).click(),
    scan: () => page.getByTestId(IDs.QR_CODE_BUTTON_ID).click(),
    readError: () => page.getByTestId(Grid.ERROR).innerText(),
    goOn: () => page.getByTestId(IDs.CONTINUE_BUTTON_ID).click(),
    password: choosePasswordScreen(page, ImportPasswordStepIDs),
  };
}

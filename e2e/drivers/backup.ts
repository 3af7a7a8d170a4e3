/*
 * Walks through the backup of a recovery phrase, or skips it. The string from readPhrase is what
 * fillGaps needs later, so it has to be read before goOn leaves the words behind; confirm then
 * finishes the backup.
 */
import type { Page } from 'playwright-core';
import { SuccessErrorSheetSelectorsIDs } from '~/screens/Dialogs/testIds';
import {
  ManualBackUpStepsSelectorsIDs as IDs,
  SkipAccountSecurityModalSelectorsIDs as Skip,
} from '~/screens/Onboarding/testIds';

export function backupScreens(page: Page) {
  // Matches an id followed by a hyphen and a number and nothing else: "word" finds "word-3" but
  // not "word-3-label".
  const numbered = (testID: string) => page.getByTestId(new RegExp(`^${testID}-\\d+$`));
  return {
    waitFor: () => page.getByTestId(IDs.VIEW_BUTTON).waitFor(),
    /** Starts the backup of an existing wallet that is unlocked with its password only. */
    async start(password: string): Promise<void> {
      await page.getByTestId(IDs.START_BUTTON).click();
      await page.getByTestId(IDs.SHOW_WORDS_BUTTON).click();
      await page.getByTestId(IDs.CONFIRM_PASSWORD_INPUT).fill(password);
      await page.getByTestId(IDs.SUBMIT_BUTTON).click();
    },
    async readPhrase(): Promise<string> {
      await page.getByTestId(IDs.VIEW_BUTTON).click();
      // allInnerTexts does not wait, so without this the phrase could come back empty.
      await numbered(IDs.WORD_ITEM).first().waitFor();
      return (await numbered(IDs.WORD_ITEM).allInnerTexts()).join(' ');
    },
    goOn: () => page.getByTestId(IDs.CONTINUE_BUTTON).click(),
    async fillGaps(phrase: string): Promise<void> {
      await page.getByTestId(IDs.MISSING_WORDS).waitFor();
      for (const gap of await numbered(IDs.GRID_ITEM_EMPTY).all()) {
        // A gap shows its position counted from 1: the text "3" leads to index 2, the third word
        // of the phrase.
        const word = phrase.split(' ')[Number.parseInt(await gap.innerText(), 10) - 1];
        // A phrase can hold the same word twice, so first() picks one of the equal buttons.
        await numbered(IDs.WORD_ITEM_MISSING).getByText(`${word}`, { exact: true }).first().click();
      }
    },
    /** Ends with the sheet that shows the result. */
    async confirm(): Promise<void> {
      await page.getByTestId(IDs.DONE_BUTTON).click();
      await page.getByTestId(SuccessErrorSheetSelectorsIDs.PRIMARY_BUTTON).click();
    },
    async skip(): Promise<void> {
      await page.getByTestId(IDs.REMIND_ME_LATER_BUTTON).click();
      await page.getByTestId(Skip.iOS_SKIP_BACKUP_BUTTON_ID).click();
      await page.getByTestId(Skip.SKIP_BUTTON).click();
    },
  };
}

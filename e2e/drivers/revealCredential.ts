/*
 * Answers the quiz about the recovery phrase, then uses the password to reveal the phrase and
 * returns its words as one string.
 */
import type { Page } from 'playwright-core';
import {
  RevealSeedViewSelectorsIDs as IDs,
  SrpQuizGetStartedSelectorsIDs,
  SrpSecurityQuestionOneSelectorsIDs,
  SrpSecurityQuestionTwoSelectorsIDs,
} from '~/screens/RevealCredential/testIds';

export function revealCredentialScreen(page: Page) {
  return {
    async passQuiz(): Promise<void> {
      await page.getByTestId(SrpQuizGetStartedSelectorsIDs.BUTTON).click();
      // The order matters, as each question is left by its own continue button.
      for (const question of [SrpSecurityQuestionOneSelectorsIDs, SrpSecurityQuestionTwoSelectorsIDs]) {
        await page.getByTestId(question.RIGHT_ANSWER).click();
        await page.getByTestId(question.RIGHT_CONTINUE).click();
      }
    },
    async readPhrase(password: string): Promise<string> {
      await page.getByTestId(IDs.PASSWORD_INPUT_BOX_ID).fill(password);
      await page.getByTestId(IDs.SECRET_RECOVERY_PHRASE_NEXT_BUTTON_ID).click();
      await page.getByTestId(IDs.REVEAL_CREDENTIAL_BUTTON_ID).click();
      const words = page.getByTestId(new RegExp(`^${IDs.WORD}-`));
      // The words are read without waiting, so the first must be there before. They are joined in
      // page order with single spaces, the form in which a phrase is usually typed.
      await words.first().waitFor();
      return (await words.allInnerTexts()).join(' ');
    },
    close: () => page.getByTestId(IDs.SECRET_RECOVERY_PHRASE_CANCEL_BUTTON_ID).click(),
  };
}

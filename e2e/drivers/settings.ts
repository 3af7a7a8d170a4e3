import type { Page } from 'playwright-core';
import {
  GeneralSettingsSelectorsIDs as GeneralIDs,
  SettingsViewSelectorsIDs as IndexIDs,
  SecurityPrivacyViewSelectorsIDs as SecurityIDs,
} from '~/screens/Settings/testIds';

export function settingsScreen(page: Page) {
  async function choose(testID: string, name: string): Promise<void> {
    await page.getByTestId(testID).getByRole('button').click();
    await page.getByRole('radio', { name }).click();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
  }
  return {
    /** From the index. */
    open: (row: 'GENERAL' | 'SECURITY' | 'ADVANCED') => page.getByTestId(IndexIDs[row]).click(),
    /** On the general page, by its code: "EUR". */
    chooseCurrency: (code: string) => choose(GeneralIDs.CURRENCY, code),
    /** On the general page, by its own name: "Deutsch". It ends on the home. */
    chooseLanguage: (name: string) => choose(GeneralIDs.LANGUAGE, name),
    /** On the security page, by its words: "Never". */
    chooseAutoLock: (label: string) => choose(SecurityIDs.AUTO_LOCK_SECTION, label),
  };
}

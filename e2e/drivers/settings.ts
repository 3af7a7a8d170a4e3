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
    /** Call it on the index of the settings. */
    open: (row: 'GENERAL' | 'SECURITY' | 'ADVANCED') => page.getByTestId(IndexIDs[row]).click(),
    /** Chooses a currency by its code, such as "EUR". Call it on the general page. */
    chooseCurrency: (code: string) => choose(GeneralIDs.CURRENCY, code),
    /** Chooses a language by its own name, such as "Deutsch". Call it on the general page; it ends on the home. */
    chooseLanguage: (name: string) => choose(GeneralIDs.LANGUAGE, name),
    /** Chooses the time of the automatic lock by its text, such as "Never". Call it on the security page. */
    chooseAutoLock: (label: string) => choose(SecurityIDs.AUTO_LOCK_SECTION, label),
  };
}

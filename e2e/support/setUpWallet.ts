import type { Page } from 'playwright-core';
import { backupScreens } from '../drivers/backup';
import { choosePasswordScreen } from '../drivers/choosePassword';
import { importPhraseScreen } from '../drivers/importPhrase';
import { inviterScreen } from '../drivers/inviter';
import { landingScreen } from '../drivers/landing';
import { metricsScreen, successScreen } from '../drivers/onboardingEnd';

/** Goes from the landing screen to the first backup step of a new wallet. */
export async function createWallet(page: Page, { password, inviter }: { password: string; inviter?: string }) {
  await landingScreen(page).create();
  await choosePasswordScreen(page).fill(password);
  await choosePasswordScreen(page).submit();
  if (inviter) {
    await inviterScreen(page).fill(inviter);
    await inviterScreen(page).submit();
  } else {
    await inviterScreen(page).skip();
  }
  await backupScreens(page).waitFor();
}

/** Reads the words, confirms them and returns the phrase. */
export async function backUpWallet(page: Page): Promise<string> {
  const backup = backupScreens(page);
  const phrase = await backup.readPhrase();
  await backup.goOn();
  await backup.fillGaps(phrase);
  await backup.confirm();
  return phrase;
}

/** Goes from the question about usage data to the home. */
export async function arriveHome(page: Page): Promise<void> {
  await metricsScreen(page).decline();
  await successScreen(page).finish();
}

/** Goes from the landing screen to the home. */
export async function importWallet(page: Page, wallet: { recoveryPhrase: string; password: string }): Promise<void> {
  const screen = importPhraseScreen(page);
  await landingScreen(page).import();
  await screen.fill(wallet.recoveryPhrase);
  await screen.goOn();
  await screen.password.fill(wallet.password);
  await screen.password.submit();
  await arriveHome(page);
}

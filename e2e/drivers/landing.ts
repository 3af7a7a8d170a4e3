/*
 * Starts onboarding from the landing screen, towards a new or an existing wallet.
 */
import type { Page } from 'playwright-core';
import { OnboardingSelectorIDs as IDs, OnboardingSheetSelectorIDs as Sheet } from '~/screens/Onboarding/testIds';

export function landingScreen(page: Page) {
  // The first button opens the sheet that holds the second. Both create and import default to the
  // same entry there.
  const open = async (button: string, way: string) => {
    await page.getByTestId(button).click();
    await page.getByTestId(way).click();
  };
  return {
    waitFor: () => page.getByTestId(IDs.CONTAINER_ID).waitFor(),
    create: (way: string = Sheet.IMPORT_SEED_BUTTON) => open(IDs.NEW_WALLET_BUTTON, way),
    import: (way: string = Sheet.IMPORT_SEED_BUTTON) => open(IDs.EXISTING_WALLET_BUTTON, way),
  };
}

import type { Page } from 'playwright-core';
import { OnboardingSelectorIDs as IDs } from '~/screens/Onboarding/testIds';

export function landingScreen(page: Page) {
  return {
    waitFor: () => page.getByTestId(IDs.CONTAINER_ID).waitFor(),
    create: () => page.getByTestId(IDs.NEW_WALLET_BUTTON).click(),
    import: () => page.getByTestId(IDs.EXISTING_WALLET_BUTTON).click(),
  };
}

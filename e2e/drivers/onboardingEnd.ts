import type { Page } from 'playwright-core';
import { NewUserSheetSelectorsIDs as Push } from '~/components/UI/PushNotifications/testIds';
import {
  OptinMetricsSelectorsIDs as Metrics,
  OnboardingSuccessSelectorIDs as Success,
} from '~/screens/Onboarding/testIds';

export function metricsScreen(page: Page) {
  return {
    agree: () => page.getByTestId(Metrics.AGREE_BUTTON).click(),
    decline: () => page.getByTestId(Metrics.DECLINE_BUTTON).click(),
  };
}

export function successScreen(page: Page) {
  return {
    readReferralSummary: () => page.getByTestId(Success.VORN_REFERRAL_SUMMARY).innerText(),
    /** Ends on the home. */
    async finish(): Promise<void> {
      // The home asks a new user about pushes, whenever nothing else lies over it.
      await page.addLocatorHandler(page.getByTestId(Push.BUTTON_NOT_NOW), (button) => button.click());
      await page.getByTestId(Success.DONE_BUTTON).click();
      await page.getByTestId(Success.CONTAINER_ID).waitFor({ state: 'detached' });
    },
  };
}

/*
 * Drives the end of onboarding: the choice about metrics, then the success screen, which hands
 * over to the home and its sheets.
 */
import type { Page } from 'playwright-core';
import {
  OptinMetricsSelectorsIDs as Metrics,
  OnboardingSuccessSelectorIDs as Success,
} from '~/screens/Onboarding/testIds';
import { homeNotices } from './notices';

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
      // Registered before Done leads to the home, where the sheet can open. The handler stays on
      // the page for later actions too.
      await homeNotices(page).refusePushes();
      await page.getByTestId(Success.DONE_BUTTON).click();
      await page.getByTestId(Success.CONTAINER_ID).waitFor({ state: 'detached' });
    },
  };
}

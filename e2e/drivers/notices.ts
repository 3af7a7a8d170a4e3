import type { Page } from 'playwright-core';
import {
  ExperienceEnhancerBottomSheetSelectorsIDs as Marketing,
  Pna25BottomSheetSelectorsIDs as Notice,
} from '~/components/UI/Consent/testIds';

/** What the home asks somebody who shares usage data, one sheet for each unlock. */
export function homeNotices(page: Page) {
  return {
    async acknowledgePrivacyNotice(): Promise<void> {
      await page.getByTestId(Notice.ACKNOWLEDGE_BUTTON).click();
      await page.getByTestId(Notice.CONTAINER).waitFor({ state: 'detached' });
    },
    async refuseMarketing(): Promise<void> {
      await page.getByTestId(Marketing.CANCEL_BUTTON).click();
      await page.getByTestId(Marketing.BOTTOM_SHEET).waitFor({ state: 'detached' });
    },
  };
}

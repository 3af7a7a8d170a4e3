import type { Page } from 'playwright-core';
import {
  ExperienceEnhancerBottomSheetSelectorsIDs as Marketing,
  Pna25BottomSheetSelectorsIDs as Notice,
} from '~/components/UI/Consent/testIds';
import { NewUserSheetSelectorsIDs as Push } from '~/components/UI/PushNotifications/testIds';

/** The sheets that open over the home, one after each unlock. */
export function homeNotices(page: Page) {
  return {
    /** Presses "Not now" whenever the sheet about push notifications opens. */
    refusePushes: () => page.addLocatorHandler(page.getByTestId(Push.BUTTON_NOT_NOW), (button) => button.click()),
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

/*
 * Reads the sheet that asks about an opened link, then follows the link or leaves it; both actions
 * return right after their click.
 */
import type { Page } from 'playwright-core';
import { DeepLinkModalSelectorsIDs as ids } from '~/screens/DeepLink/testIds';

export function linkSheet(page: Page) {
  const container = page.getByTestId(ids.CONTAINER);
  return {
    container,
    read: () => container.innerText(),
    follow: () => page.getByTestId(ids.CONTINUE_BUTTON).click(),
    leave: () => page.getByTestId(ids.NOT_NOW_BUTTON).click(),
  };
}

/*
 * Drives the activity list, a transaction's details, the speed-up and cancel sheet, and
 * notification cards through Playwright. Each function turns a page into locators and actions; a
 * locator looks up its element anew on use, so one returned object stays usable while the screen
 * changes. A replacement starts with speedUp or cancel on the list or the details and continues on
 * cancelSpeedupSheet, where readNewFee has to come before confirm, since confirm ends with the
 * sheet gone.
 */
import type { Page } from 'playwright-core';
import {
  ActivityDetailsSelectorsIDs as Details,
  ActivityListSelectorsIDs as List,
  ActivityScreenSelectorsIDs as Screen,
  CancelSpeedupSelectorsIDs as Sheet,
} from '~/components/UI/Activity/testIds';
import { BaseNotificationTestIds } from '~/components/UI/Notification/testIds';
import { strings } from '~/locales/i18n';

export function activityScreen(page: Page) {
  const screen = page.getByTestId(Screen.SAFE_AREA_VIEW);
  // The visibility filter leaves out rows that are mounted but hidden, which would otherwise match
  // too and make a click ambiguous.
  const rows = screen.getByTestId(/^transaction-item-/).filter({ visible: true });

  /** The row that contains all of these texts. */
  const row = (...texts: string[]) => texts.reduce((found, hasText) => found.filter({ hasText }), rows);

  // Waiting for the option to detach keeps a following step from running while the list of options
  // still covers the screen.
  async function choose(chip: string, option: string): Promise<void> {
    await screen.getByTestId(chip).click();
    await page.getByTestId(option).click();
    await page.getByTestId(option).waitFor({ state: 'detached' });
  }

  return {
    rows,
    row,
    notice: screen.getByTestId(List.NOTICE),
    emptyState: screen.getByTestId(Screen.EMPTY_STATE),
    async open(): Promise<void> {
      await page.getByRole('tab', { name: strings('bottom_nav.activity') }).click();
      await screen.waitFor();
    },
    // The button is looked up from the row's parent, because it sits beside the row and not inside
    // it. The texts must single out one row, as Playwright refuses to click when several buttons
    // match.
    speedUp: (...texts: string[]) =>
      row(...texts)
        .locator('..')
        .getByTestId(Sheet.SPEED_UP_BUTTON)
        .click(),
    cancel: (...texts: string[]) =>
      row(...texts)
        .locator('..')
        .getByTestId(Sheet.CANCEL_BUTTON)
        .click(),
    filterByType: (type: string) => choose(Screen.TYPE_FILTER_CHIP, Screen.TYPE_FILTER_OPTION_PREFIX + type),
    /** By its CAIP-2 id, or "all". */
    filterByNetwork: (id: string) => choose(Screen.NETWORK_FILTER_CHIP, Screen.NETWORK_FILTER_OPTION_PREFIX + id),
    async search(text: string): Promise<void> {
      await screen.getByTestId(Screen.SEARCH_BUTTON).click();
      await screen.getByTestId(Screen.SEARCH_INPUT).fill(text);
    },
  };
}

export function activityDetailsScreen(page: Page) {
  const screen = page.getByTestId(Details.CONTAINER);
  return {
    /** Waits until the page shows this text. */
    waitFor: (hasText: string) => screen.filter({ hasText }).waitFor(),
    saveContact: () => screen.getByTestId(Details.SAVE_CONTACT_BUTTON).click(),
    // Answers at once without waiting, so the details must already be shown, for example after
    // waitFor.
    canSaveContact: () => screen.getByTestId(Details.SAVE_CONTACT_BUTTON).isVisible(),
    readFee: () => screen.getByTestId(Details.FEE_ROW).innerText(),
    speedUp: () => screen.getByTestId(Sheet.SPEED_UP_BUTTON).click(),
    cancel: () => screen.getByTestId(Sheet.CANCEL_BUTTON).click(),
    async back(): Promise<void> {
      await screen.getByRole('button', { name: strings('controls.back'), exact: true }).click();
      await screen.waitFor({ state: 'detached' });
    },
  };
}

export function cancelSpeedupSheet(page: Page) {
  const sheet = page.getByTestId(Sheet.SHEET);
  const submit = () => sheet.getByTestId(Sheet.CONFIRM_BUTTON).click();
  return {
    submit,
    /** Returns the fee in coins. Its value appears only once the prices are loaded. */
    async readNewFee(): Promise<string | undefined> {
      // The filter makes innerText wait for a digit followed by " ETH", so a row that is still
      // without its value is not read.
      const row = sheet.getByTestId(Sheet.NEW_FEE_ROW).filter({ hasText: /\d ETH/ });
      // From "0.0021 ETH $5.10" this takes "0.0021 ETH"; without a match the result is undefined.
      return /[\d.]+ ETH/.exec(await row.innerText())?.[0];
    },
    readProblem: () => sheet.getByTestId(Sheet.PROBLEM).innerText(),
    /** Resolves when the replacement has been sent. */
    async confirm(): Promise<void> {
      await submit();
      await sheet.waitFor({ state: 'detached' });
    },
    async close(): Promise<void> {
      // The name also matches as part of a longer one, so several buttons can fit; last() settles
      // on one of them.
      await sheet
        .getByRole('button', { name: strings('controls.close') })
        .last()
        .click();
      await sheet.waitFor({ state: 'detached' });
    },
  };
}

export function notificationCard(page: Page) {
  return {
    waitFor: (hasText: string) => page.getByTestId(BaseNotificationTestIds.CONTAINER).filter({ hasText }).waitFor(),
    view: () => page.getByRole('button', { name: strings('notifications.view'), exact: true }).click(),
  };
}

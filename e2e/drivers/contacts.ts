import type { Page } from 'playwright-core';
import { AddContactViewSelectorsIDs as FormIDs, ContactsViewSelectorIDs as ListIDs } from '~/screens/Contacts/testIds';

export function contactsScreen(page: Page) {
  return {
    waitFor: () => page.getByTestId(ListIDs.CONTAINER).waitFor(),
    row: (name: string) => page.getByTestId(ListIDs.CONTAINER).getByText(name, { exact: true }),
    openForm: () => page.getByTestId(ListIDs.ADD_BUTTON).click(),
  };
}

export function contactForm(page: Page) {
  return {
    /** Without an address, the form keeps the one that it was opened with. Resolves when the form has closed. */
    async save({ name, address }: { name: string; address?: string }): Promise<void> {
      await page.getByTestId(FormIDs.NAME_INPUT).fill(name);
      if (address) await page.getByTestId(FormIDs.ADDRESS_INPUT).fill(address);
      await page.getByTestId(FormIDs.ADD_BUTTON).click();
      await page.getByTestId(FormIDs.CONTAINER).waitFor({ state: 'detached' });
    },
  };
}

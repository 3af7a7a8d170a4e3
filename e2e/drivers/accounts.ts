import type { Page } from 'playwright-core';
import { strings } from '~/locales/i18n';
import {
  AccountCellIds,
  AccountDetailsIds,
  AccountActionsBottomSheetSelectorsIDs as ActionIDs,
  AddWalletTestIds,
  EditAccountNameIds,
  ImportAccountFromPrivateKeyIDs as KeyIDs,
  AccountListBottomSheetSelectorsIDs as ListIDs,
  ImportSRPIDs as PhraseIDs,
  SuccessImportAccountIDs,
} from '~/screens/Accounts/testIds';
import { homeScreen } from './home';

/** The list of all accounts, with the actions that start there. */
export function accountsScreen(page: Page) {
  const row = (name: string) => page.getByRole('radio', { name, exact: true });

  // Accounts of several wallets can have the same name. This takes the first one in the list.
  async function act(name: string, action: keyof typeof ActionIDs): Promise<void> {
    await page
      .getByRole('button', { name: strings('multichain_accounts.menu_of', { name }), exact: true })
      .first()
      .click();
    await page.getByTestId(ActionIDs[action]).click();
  }

  async function addWallet(way: 'IMPORT_WALLET_BUTTON' | 'IMPORT_ACCOUNT_BUTTON'): Promise<void> {
    await page.getByTestId(AddWalletTestIds.OPEN_BUTTON).click();
    await page.getByTestId(AddWalletTestIds[way]).click();
  }

  return {
    /** Call it on the home screen. */
    open: homeScreen(page).openAccounts,
    row,
    balances: page.getByTestId(AccountCellIds.BALANCE),
    /** Ends on the home. */
    select: (name: string) => row(name).first().click(),
    /** Adds an account to the first wallet. */
    add: () => page.getByTestId(ListIDs.ACCOUNT_LIST_ADD_BUTTON_ID).first().click(),
    async openDetails(name: string): Promise<void> {
      await act(name, 'MULTICHAIN_ACCOUNT_DETAILS');
      await page.getByTestId(AccountDetailsIds.ACCOUNT_DETAILS_CONTAINER).waitFor();
    },
    /** Ends in the list. */
    async rename(name: string, newName: string): Promise<void> {
      await act(name, 'MULTICHAIN_EDIT_NAME');
      await page.getByTestId(EditAccountNameIds.ACCOUNT_NAME_INPUT).fill(newName);
      await page.getByTestId(EditAccountNameIds.SAVE_BUTTON).click();
      await row(newName).waitFor();
    },
    /** Ends on the home, with the phrase's first account selected. */
    async importPhrase(phrase: string): Promise<void> {
      await addWallet('IMPORT_WALLET_BUTTON');
      await page.getByTestId(PhraseIDs.SEED_PHRASE_INPUT_ID).fill(phrase);
      await page.getByTestId(PhraseIDs.IMPORT_BUTTON).click();
      await page.getByTestId(PhraseIDs.CONTAINER).waitFor({ state: 'detached' });
    },
    /** Ends on the home, with the key's account selected. */
    async importPrivateKey(privateKey: string): Promise<void> {
      await addWallet('IMPORT_ACCOUNT_BUTTON');
      await page.getByTestId(KeyIDs.PRIVATE_KEY_INPUT_BOX).fill(privateKey);
      await page.getByTestId(KeyIDs.IMPORT_BUTTON).click();
      await page.getByTestId(SuccessImportAccountIDs.CLOSE_BUTTON).click();
    },
  };
}

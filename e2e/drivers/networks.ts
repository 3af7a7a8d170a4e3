/*
 * Chooses, adds and deletes networks from two places: the filter sheet on the home and the list in
 * the menu. Either place can open the form that networkForm fills in. Choosing, adding and
 * deleting wait for the sheet, form or row to disappear, so a test can go straight on to check the
 * result.
 */
import type { Page } from 'playwright-core';
import {
  NetworkDetailsViewSelectorsIDs as FormIDs,
  NetworksManagementViewSelectorsIDs as ListIDs,
  NETWORK_MULTI_SELECTOR_TEST_IDS as ManagerIDs,
  NetworkListModalSelectorsIDs,
} from '~/components/UI/Networks/testIds';
import { WalletViewSelectorsIDs } from '~/components/UI/Tokens/testIds';

/** The sheet that the home's network filter opens. Each choice resolves when the sheet has closed. */
export function networkManager(page: Page) {
  const sheet = page.getByTestId(ManagerIDs.CONTAINER);
  const closed = () => sheet.waitFor({ state: 'detached' });
  return {
    /** Call it on the home screen. */
    open: () => page.getByTestId(WalletViewSelectorsIDs.TOKEN_NETWORK_FILTER).click(),
    // The tab must be the one that lists the network; the name is then matched exactly and inside
    // the sheet, not on the home behind it.
    async choose(name: string, tab: 'POPULAR_TAB' | 'CUSTOM_TAB' = 'POPULAR_TAB'): Promise<void> {
      await sheet.getByTestId(ManagerIDs[tab]).click();
      await sheet.getByText(name, { exact: true }).click();
      await closed();
    },
    async chooseAllPopular(): Promise<void> {
      await sheet.getByTestId(ManagerIDs.SELECT_ALL_NETWORKS_SECTION_ID).click();
      await closed();
    },
    // Unlike the choices, this does not wait for the sheet to close, so wait for the form or start
    // filling it.
    async openForm(): Promise<void> {
      await sheet.getByTestId(ManagerIDs.CUSTOM_TAB).click();
      await sheet.getByTestId(NetworkListModalSelectorsIDs.ADD_BUTTON).click();
    },
  };
}

/** The menu's list of networks. Chain ids are hex. */
export function networksScreen(page: Page) {
  return {
    waitFor: () => page.getByTestId(ListIDs.CONTAINER).waitFor(),
    // The id is part of the row's test id, so it has to be written the way the list writes it:
    // chain 137 is "0x89".
    row: (chainId: string) => page.getByTestId(ListIDs.NETWORK_ITEM(chainId)),
    openForm: () => page.getByTestId(ListIDs.ADD_CUSTOM_NETWORK_BUTTON).click(),
    async delete(chainId: string): Promise<void> {
      await page.getByTestId(ListIDs.NETWORK_MENU_BUTTON(chainId)).click();
      await page.getByTestId(NetworkListModalSelectorsIDs.DELETE_NETWORK).click();
      await page.getByTestId(ListIDs.DELETE_CONFIRM_BUTTON).click();
      // The row's disappearance shows that the deletion went through; the confirming click alone
      // does not.
      await page.getByTestId(ListIDs.NETWORK_ITEM(chainId)).waitFor({ state: 'detached' });
    },
  };
}

/** Any chain id has a local chain, at `${world.url}/chains/<decimal id>`. */
export type NetworkFields = { name: string; rpcUrl: string; chainId: string; symbol: string };

export function networkForm(page: Page) {
  // Fills the fields without submitting, which lets a test look at the form's reaction to its
  // input before anything is stored.
  async function fill({ name, rpcUrl, chainId, symbol }: NetworkFields): Promise<void> {
    await page.getByTestId(FormIDs.NETWORK_NAME_INPUT).fill(name);
    await page.getByTestId(FormIDs.RPC_URL_INPUT).fill(rpcUrl);
    await page.getByTestId(FormIDs.CHAIN_INPUT).fill(chainId);
    await page.getByTestId(FormIDs.NETWORKS_SYMBOL_INPUT).fill(symbol);
  }
  return {
    fill,
    /** Resolves when the network is stored and the form has closed. */
    async add(fields: NetworkFields): Promise<void> {
      await fill(fields);
      await page.getByTestId(FormIDs.ADD_CUSTOM_NETWORK_BUTTON).click();
      // A form that rejects its input stays open and lets this wait time out, so use fill for
      // values that should be refused.
      await page.getByTestId(FormIDs.CONTAINER).waitFor({ state: 'detached' });
    },
  };
}

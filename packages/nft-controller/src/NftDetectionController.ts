/*
 * Pages through a web index of NFTs for one account and hands each page to the addNfts callback. A
 * call must pass isEnabled, then joins the running search if its key is the same, or else starts
 * one. The switches are tested again after each answer, so turning detection off or calling
 * destroy stops a search before that page is handed over.
 */
import type { AccountsControllerActions } from '@nembra/accounts-controller';
import { fetchJson, type Messenger } from '@nembra/controller-host';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { PreferencesControllerActions } from '@nembra/preferences-controller';
import type { Hex } from '@nembra/primitives';
import { parseNftsPage } from './nftsPage';
import type { FoundNft, NftControllerState } from './types';

export type NftDetectionControllerMessenger = Messenger<
  'NftDetectionController',
  AccountsControllerActions | NetworkControllerActions | PreferencesControllerActions
>;

export type NftDetectionControllerOptions = {
  messenger: NftDetectionControllerMessenger;
  /** Switches all searches off. */
  disabled: boolean;
  /** Whether the product's services may be called. */
  isServiceAllowed(): boolean;
  addNfts(found: readonly FoundNft[], userAddress: string): Promise<void>;
  getNftState(): NftControllerState;
  apiUrl: string;
};

/** More pages than a user looks through. Spam is not counted. */
const MOST_PAGES = 40;

/** Finds an account's NFTs with an index of the chains. */
export class NftDetectionController {
  readonly name = 'NftDetectionController';
  readonly #options: NftDetectionControllerOptions;
  /**
   * Holds just the latest search. A call with another key replaces it while the earlier search
   * goes on.
   */
  #running: { key: string; search: Promise<void> } | undefined;
  #isDestroyed = false;

  constructor(options: NftDetectionControllerOptions) {
    this.#options = options;
  }

  get isEnabled(): boolean {
    const { disabled, isServiceAllowed, messenger } = this.#options;
    return !disabled && isServiceAllowed() && messenger.call('PreferencesController:getState').useNftDetection;
  }

  /** Parallel calls for the same account and chains share one search. */
  async detectNfts(
    chainIds: readonly Hex[],
    { userAddress = this.#getSelectedAddress() }: { userAddress?: string } = {},
  ): Promise<void> {
    if (!this.isEnabled || chainIds.length === 0) return;
    // The order of the chains counts: 0x1,0x89 and 0x89,0x1 give different keys and so two
    // searches.
    const key = [userAddress.toLowerCase(), ...chainIds].join();
    if (this.#running?.key === key) return this.#running.search;
    const search = this.#search(chainIds, userAddress.toLowerCase());
    this.#running = { key, search };
    try {
      await search;
    } finally {
      // An older search that ends late must not clear the entry of a newer one.
      if (this.#running?.search === search) this.#running = undefined;
    }
  }

  async #search(chainIds: readonly Hex[], userAddress: string): Promise<void> {
    // addNfts is called without its options object, so it must not rely on this.
    const { addNfts, apiUrl } = this.#options;
    // Number turns the hex ids into decimals: 0x1 and 0x89 become 1,137.
    const query = new URLSearchParams({ chainIds: chainIds.map(Number).join() });
    for (let page = 0; page < MOST_PAGES; page++) {
      const answer = await fetchJson(`${apiUrl}/accounts/${userAddress}/nfts?${query}`);
      // The search was switched off meanwhile, or the wallet is gone.
      if (this.#isDestroyed || !this.isEnabled) return;
      const { nfts, cursor } = parseNftsPage(answer);
      // Each page is handed over before the next request, so a later failure does not lose earlier
      // pages.
      await addNfts(nfts, userAddress);
      if (!cursor) return;
      query.set('cursor', cursor);
    }
  }

  #getSelectedAddress(): string {
    return this.#options.messenger.call('AccountsController:getSelectedAccount').address;
  }

  destroy(): void {
    this.#isDestroyed = true;
    this.#options.messenger.unsubscribeAll();
  }
}

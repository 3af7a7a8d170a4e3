import { BaseController } from '@nembra/controller-host';
import type { NetworkClientId } from '@nembra/network-controller';
import {
  type CaipChainId,
  type InternalAccount,
  isCaipChainId,
  isEqualJson,
  isEvmAccountType,
  SolScope,
} from '@nembra/primitives';
import type { MultichainNetworkService } from './MultichainNetworkService';
import { AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS } from './multichainNetworks';
import type {
  MultichainNetworkControllerMessenger,
  MultichainNetworkControllerMethods,
  MultichainNetworkControllerState,
} from './types';

const flags = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
const metadata = {
  multichainNetworkConfigurationsByChainId: flags,
  selectedMultichainNetworkChainId: flags,
  isEvmSelected: flags,
  networksWithTransactionActivity: { ...flags, includeInStateLogs: false, includeInDebugSnapshot: false },
};

/** A network is added with its first account. */
export const getDefaultMultichainNetworkControllerState = (): MultichainNetworkControllerState => ({
  multichainNetworkConfigurationsByChainId: {},
  selectedMultichainNetworkChainId: SolScope.Mainnet,
  isEvmSelected: true,
  networksWithTransactionActivity: {},
});

/** Keeps the selected network, which can be an EVM network or another one. */
export class MultichainNetworkController
  extends BaseController<
    'MultichainNetworkController',
    MultichainNetworkControllerState,
    MultichainNetworkControllerMessenger
  >
  implements MultichainNetworkControllerMethods
{
  /** Counts the selections, so that a slow one does not undo a later one. */
  #selectionCount = 0;
  /** Counts the activity requests, so that a slow answer does not replace a later one. */
  #lookUpCount = 0;
  readonly #networkService: Pick<MultichainNetworkService, 'fetchNetworkActivity'>;

  constructor({
    messenger,
    state,
    networkService,
  }: {
    messenger: MultichainNetworkControllerMessenger;
    state?: Partial<MultichainNetworkControllerState>;
    networkService: Pick<MultichainNetworkService, 'fetchNetworkActivity'>;
  }) {
    super({
      name: 'MultichainNetworkController',
      metadata,
      messenger,
      state: { ...getDefaultMultichainNetworkControllerState(), ...state },
    });
    this.#networkService = networkService;
    messenger.registerMethodActionHandlers(this, ['setActiveNetwork']);
    // Subscribe to this before the selection, because a new account may be selected at once.
    messenger.subscribe('AccountsController:accountsAdded', () => this.#followAccounts());
    messenger.subscribe('AccountsController:accountsRemoved', () => this.#followAccounts());
    messenger.subscribe('AccountsController:selectedAccountChange', (account) => this.#followAccount(account));
  }

  async setActiveNetwork(id: NetworkClientId | CaipChainId): Promise<void> {
    this.#selectionCount += 1;
    if (isCaipChainId(id)) {
      if (!this.state.multichainNetworkConfigurationsByChainId[id]) {
        throw new Error(`No network is configured for chain '${id}'`);
      }
      this.#select(id);
    } else {
      const selectionCount = this.#selectionCount;
      await this.messenger.call('NetworkController:setActiveNetwork', id);
      if (selectionCount !== this.#selectionCount) return;
      this.#select(undefined);
    }
    this.messenger.publish('MultichainNetworkController:networkDidChange', id);
  }

  /**
   * Fetches the chains where the accounts have been active. If the service does not answer, this throws and the earlier
   * data stays.
   */
  async refreshTransactionActivity(): Promise<void> {
    this.#lookUpCount += 1;
    const lookUpCount = this.#lookUpCount;
    const activity = await this.#networkService.fetchNetworkActivity(this.#listEvmAddresses());
    if (lookUpCount !== this.#lookUpCount) return;
    const known = this.state.networksWithTransactionActivity;
    // Read the addresses again: accounts may have been removed meanwhile.
    const entries = this.#listEvmAddresses().flatMap((address) => {
      const entry = activity[address] ?? known[address];
      return entry ? [[address, entry] as const] : [];
    });
    const networksWithTransactionActivity = Object.fromEntries(entries);
    if (isEqualJson(known, networksWithTransactionActivity)) return;
    this.update((state) => {
      state.networksWithTransactionActivity = networksWithTransactionActivity;
    });
  }

  /** Deletes the activity data of a wallet. */
  clearTransactionActivity(): void {
    this.#lookUpCount += 1;
    this.update((state) => {
      state.networksWithTransactionActivity = {};
    });
  }

  #listEvmAddresses(): string[] {
    const accounts = this.messenger.call('AccountsController:listMultichainAccounts');
    return accounts.filter(({ type }) => isEvmAccountType(type)).map(({ address }) => address.toLowerCase());
  }

  /** Lists exactly the networks on which the wallet has accounts. */
  #followAccounts(): void {
    const accounts = this.messenger.call('AccountsController:listMultichainAccounts');
    const scopes = new Set(accounts.flatMap((account) => account.scopes));
    const served = Object.entries(AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS).filter(
      ([chainId, { isTestnet }]) => !isTestnet && scopes.has(chainId as CaipChainId),
    );
    const configurations = Object.fromEntries(served);
    if (isEqualJson(this.state.multichainNetworkConfigurationsByChainId, configurations)) return;
    this.update((state) => {
      state.multichainNetworkConfigurationsByChainId = configurations;
    });
  }

  #followAccount({ type, scopes }: InternalAccount): void {
    if (isEvmAccountType(type)) {
      this.#select(undefined);
      return;
    }
    const { isEvmSelected, selectedMultichainNetworkChainId: selected } = this.state;
    if (!isEvmSelected && scopes.includes(selected)) return;
    const chainId = scopes.find((scope) => this.state.multichainNetworkConfigurationsByChainId[scope]);
    if (chainId) this.#select(chainId);
  }

  /** Without a chain id, the EVM network is selected. */
  #select(chainId: CaipChainId | undefined): void {
    this.update((state) => {
      state.isEvmSelected = !chainId;
      if (chainId) state.selectedMultichainNetworkChainId = chainId;
    });
  }
}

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

/** Networks join with the first account that serves them. */
export const getDefaultMultichainNetworkControllerState = (): MultichainNetworkControllerState => ({
  multichainNetworkConfigurationsByChainId: {},
  selectedMultichainNetworkChainId: SolScope.Mainnet,
  isEvmSelected: true,
  networksWithTransactionActivity: {},
});

/** Selects one network among those of all kinds. */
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
  /** Counts the look-ups of activity, so that a slow answer does not replace a later one. */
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
    // Before the selection: an account may be selected as soon as it is there.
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

  /** Learns where the accounts have been active. Fails, and keeps what is known, when the service cannot be asked. */
  async refreshTransactionActivity(): Promise<void> {
    this.#lookUpCount += 1;
    const lookUpCount = this.#lookUpCount;
    const activity = await this.#networkService.fetchNetworkActivity(this.#listEvmAddresses());
    if (lookUpCount !== this.#lookUpCount) return;
    const known = this.state.networksWithTransactionActivity;
    // An account may have gone meanwhile, and nothing of it stays.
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

  /** Forgets where the accounts of a wallet have been active. */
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

  /** The wallet has the networks on which it has accounts. */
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

  /** Without a chain id the EVM network counts. */
  #select(chainId: CaipChainId | undefined): void {
    this.update((state) => {
      state.isEvmSelected = !chainId;
      if (chainId) state.selectedMultichainNetworkChainId = chainId;
    });
  }
}

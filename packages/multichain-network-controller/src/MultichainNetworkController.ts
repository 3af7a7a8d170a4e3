import { BaseController } from '@nembra/controller-host';
import type { NetworkClientId } from '@nembra/network-controller';
import { type CaipChainId, type InternalAccount, isCaipChainId, isEvmAccountType, SolScope } from '@nembra/primitives';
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

/** Networks join when the extensions that serve them are there. */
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

  constructor({
    messenger,
    state,
  }: {
    messenger: MultichainNetworkControllerMessenger;
    state?: Partial<MultichainNetworkControllerState>;
  }) {
    super({
      name: 'MultichainNetworkController',
      metadata,
      messenger,
      state: { ...getDefaultMultichainNetworkControllerState(), ...state },
    });
    messenger.registerMethodActionHandlers(this, ['setActiveNetwork']);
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

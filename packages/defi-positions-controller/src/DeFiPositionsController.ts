import type { ApiPlatformClient } from '@nembra/api-platform-client';
import { BaseController } from '@nembra/controller-host';
import { isEvmAccountType } from '@nembra/primitives';
import { groupByProtocol } from './groupByProtocol';
import type { DeFiPositionsControllerMessenger, DeFiPositionsControllerState } from './types';

// Stored, so that the last known positions can be shown offline.
const remembered = { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };

export const getDefaultDeFiPositionsControllerState = (): DeFiPositionsControllerState => ({ allDeFiPositions: {} });

export type DeFiPositionsControllerOptions = {
  messenger: DeFiPositionsControllerMessenger;
  state?: Partial<DeFiPositionsControllerState>;
  apiClient: Pick<ApiPlatformClient, 'accounts'>;
  isEnabled(): boolean;
  trackEvent(event: { event: string; properties: Record<string, number> }): void;
};

/** The selected account's positions in dollars, from version 1 of the service. */
export class DeFiPositionsController extends BaseController<
  'DeFiPositionsController',
  DeFiPositionsControllerState,
  DeFiPositionsControllerMessenger
> {
  readonly #options: Omit<DeFiPositionsControllerOptions, 'messenger' | 'state'>;
  #run = 0;
  /** Positions refresh automatically only after they were opened, and not after a lock. */
  #isWatched = false;

  constructor({ messenger, state, ...options }: DeFiPositionsControllerOptions) {
    super({
      name: 'DeFiPositionsController',
      metadata: { allDeFiPositions: remembered },
      messenger,
      state: { ...getDefaultDeFiPositionsControllerState(), ...state },
    });
    this.#options = options;
    const refresh = () => {
      if (this.#isWatched) void this.fetchDeFiPositions();
    };
    messenger.subscribe('AccountTreeController:selectedAccountGroupChange', refresh);
    messenger.subscribe('TransactionController:transactionConfirmed', refresh);
    messenger.subscribe('KeyringController:lock', () => {
      this.#run++;
      this.#isWatched = false;
    });
  }

  /** It never throws: see the account's `status`. */
  async fetchDeFiPositions(): Promise<void> {
    const { apiClient, isEnabled, trackEvent } = this.#options;
    if (!isEnabled()) return;
    this.#isWatched = true;
    const run = ++this.#run;
    const accounts = this.messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
    const address = accounts.find(({ type }) => isEvmAccountType(type))?.address.toLowerCase();
    if (!address) return;
    try {
      const { positions } = await apiClient.accounts.fetchDeFiPositionsOfAccount(address);
      if (run !== this.#run || !isEnabled()) return;
      this.update((state) => {
        state.allDeFiPositions[address] = { status: 'current', positions };
      });
      const protocols = groupByProtocol(positions);
      const totalMarketValueUSD = protocols.reduce((sum, { marketValue }) => sum + marketValue, 0);
      const properties = { totalPositions: positions.length, totalProtocols: protocols.length, totalMarketValueUSD };
      trackEvent({ event: 'DeFi Stats', properties });
    } catch {
      if (run !== this.#run) return;
      this.update((state) => {
        state.allDeFiPositions[address] = { ...state.allDeFiPositions[address], status: 'unavailable' };
      });
    }
  }

  resetState(): void {
    this.#run++;
    this.#isWatched = false;
    this.update(() => getDefaultDeFiPositionsControllerState());
  }

  override destroy(): void {
    this.#run++;
    super.destroy();
  }
}

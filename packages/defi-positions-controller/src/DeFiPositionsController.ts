import type { ApiPlatformClient } from '@nembra/api-platform-client';
import { BaseController } from '@nembra/controller-host';
import { isEvmAccountType } from '@nembra/primitives';
import { groupByProtocol } from './groupByProtocol';
import type { DeFiPositionsControllerMessenger, DeFiPositionsControllerState } from './types';

// They are asked for anew at every start: an old value of a loan misleads.
const shown = { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };

export const getDefaultDeFiPositionsControllerState = (): DeFiPositionsControllerState => ({ allDeFiPositions: {} });

export type DeFiPositionsControllerOptions = {
  messenger: DeFiPositionsControllerMessenger;
  apiClient: Pick<ApiPlatformClient, 'accounts'>;
  isEnabled(): boolean;
  trackEvent(event: { event: string; properties: Record<string, number> }): void;
};

/** The positions of the selected account in dollars, by the first version of the service. */
export class DeFiPositionsController extends BaseController<
  'DeFiPositionsController',
  DeFiPositionsControllerState,
  DeFiPositionsControllerMessenger
> {
  readonly #options: Omit<DeFiPositionsControllerOptions, 'messenger'>;
  #run = 0;
  /** Nothing is refreshed by itself before somebody has looked, or after a lock. */
  #isWatched = false;

  constructor({ messenger, ...options }: DeFiPositionsControllerOptions) {
    super({
      name: 'DeFiPositionsController',
      metadata: { allDeFiPositions: shown },
      messenger,
      state: getDefaultDeFiPositionsControllerState(),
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

  /** Never fails: the account's `status` tells how it went. */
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
        const known = state.allDeFiPositions[address]?.positions ?? [];
        state.allDeFiPositions[address] = { status: 'unavailable', positions: known };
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

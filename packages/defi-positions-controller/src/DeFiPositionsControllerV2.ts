import type { ApiPlatformClient } from '@nembra/api-platform-client';
import { BaseController, wait } from '@nembra/controller-host';
import { buildDeFiBalancesQuery } from './buildDeFiBalancesQuery';
import { getProcessingPollConfig } from './getProcessingPollConfig';
import type {
  DeFiPosition,
  DeFiPositionsControllerV2Messenger,
  DeFiPositionsControllerV2State,
  DeFiPositionsStatus,
} from './types';

const shown = { persist: false, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: true };
// Stored, so that the last known positions can be shown offline.
const remembered = { ...shown, persist: true };

export const getDefaultDeFiPositionsControllerV2State = (): DeFiPositionsControllerV2State => ({
  allDeFiPositionsV2: {},
  currencyByAccount: {},
  statusByAccount: {},
});

export type DeFiPositionsControllerV2Options = {
  messenger: DeFiPositionsControllerV2Messenger;
  state?: Partial<DeFiPositionsControllerV2State>;
  apiClient: Pick<ApiPlatformClient, 'accounts'>;
  isEnabled(): boolean;
  getVsCurrency(): string;
};

/** What the selected accounts have supplied, staked and borrowed. Fetched only when the positions are opened. */
export class DeFiPositionsControllerV2 extends BaseController<
  'DeFiPositionsControllerV2',
  DeFiPositionsControllerV2State,
  DeFiPositionsControllerV2Messenger
> {
  readonly #options: Omit<DeFiPositionsControllerV2Options, 'messenger' | 'state'>;
  #run: { key: string; end: Promise<void>; abort: AbortController } | undefined;

  constructor({ messenger, state, ...options }: DeFiPositionsControllerV2Options) {
    super({
      name: 'DeFiPositionsControllerV2',
      metadata: { allDeFiPositionsV2: remembered, currencyByAccount: remembered, statusByAccount: shown },
      messenger,
      state: { ...getDefaultDeFiPositionsControllerV2State(), ...state },
    });
    this.#options = options;
  }

  /** Fetches the selected accounts' positions. It never throws: see `statusByAccount`. */
  async fetchDeFiPositions(): Promise<void> {
    if (!this.#options.isEnabled()) return;
    const accounts = this.messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
    const { networks, internalAccountIdByCaip } = buildDeFiBalancesQuery(accounts);
    const vsCurrency = this.#options.getVsCurrency();
    const accountIds = Object.keys(internalAccountIdByCaip);
    if (accountIds.length === 0) return;
    const key = [vsCurrency, ...accountIds].join();
    if (this.#run?.key === key) return this.#run.end;
    this.#run?.abort.abort();
    const abort = new AbortController();
    const end = this.#follow({ networks, accountIds, vsCurrency }, internalAccountIdByCaip, abort.signal);
    const run = { key, end, abort };
    this.#run = run;
    await end;
    if (this.#run === run) this.#run = undefined;
  }

  async #follow(
    query: { networks: string[]; accountIds: string[]; vsCurrency: string },
    internalAccountIdByCaip: Record<string, string>,
    signal: AbortSignal,
  ): Promise<void> {
    const { maxAttempts, pollInterval } = getProcessingPollConfig(this.messenger);
    const ids = Object.values(internalAccountIdByCaip);
    const store = (status: DeFiPositionsStatus | undefined, getPositions: (id: string) => DeFiPosition[]) =>
      this.#store(ids, status, { getPositions, vsCurrency: query.vsCurrency });
    const isLeft = () => signal.aborted || !this.#options.isEnabled();
    try {
      for (let attempt = 1; attempt <= maxAttempts; attempt++) {
        if (attempt > 1) await wait(pollInterval);
        if (isLeft()) return;
        const { positions, isProcessing } = await this.#options.apiClient.accounts.fetchDeFiPositions(query);
        if (isLeft()) return;
        const positionsOf = (id: string) =>
          positions.filter(({ accountId }) => internalAccountIdByCaip[accountId] === id);
        if (!isProcessing) {
          store('current', positionsOf);
          return;
        }
        // Show the positions that are ready while the service works on the rest.
        if (positions.length > 0) store(undefined, positionsOf);
      }
      this.#store(ids, 'unavailable');
    } catch {
      if (!isLeft()) this.#store(ids, 'unavailable');
    }
  }

  #store(
    ids: readonly string[],
    status: DeFiPositionsStatus | undefined,
    answer?: { getPositions(id: string): DeFiPosition[]; vsCurrency: string },
  ): void {
    this.update((state) => {
      for (const id of ids) {
        if (answer) {
          state.allDeFiPositionsV2[id] = answer.getPositions(id);
          state.currencyByAccount[id] = answer.vsCurrency;
        }
        if (status) state.statusByAccount[id] = status;
      }
    });
  }

  resetState(): void {
    this.#run?.abort.abort();
    this.#run = undefined;
    this.update(() => getDefaultDeFiPositionsControllerV2State());
  }

  override destroy(): void {
    this.#run?.abort.abort();
    super.destroy();
  }
}

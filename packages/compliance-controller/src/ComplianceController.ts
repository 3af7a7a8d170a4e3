import { BaseController } from '@nembra/controller-host';
import type { ComplianceControllerMessenger, ComplianceControllerState, Verdict } from './types';

const kept = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };

const metadata = {
  // The keys are addresses.
  walletComplianceStatusMap: { ...kept, includeInStateLogs: false, includeInDebugSnapshot: false },
  lastCheckedAt: kept,
};

export const getDefaultComplianceControllerState = (): ComplianceControllerState => ({
  walletComplianceStatusMap: {},
  lastCheckedAt: null,
});

/** Keeps the last result for each address. It stays valid until it is renewed. */
export class ComplianceController extends BaseController<
  'ComplianceController',
  ComplianceControllerState,
  ComplianceControllerMessenger
> {
  /** Counts the calls of `clearState`: answers to earlier requests name the former user's addresses. */
  #clearings = 0;

  constructor({
    messenger,
    state,
  }: {
    messenger: ComplianceControllerMessenger;
    state?: Partial<ComplianceControllerState>;
  }) {
    super({
      name: 'ComplianceController',
      metadata,
      messenger,
      state: { ...getDefaultComplianceControllerState(), ...state },
    });
    messenger.registerMethodActionHandlers(this, ['checkWalletCompliance', 'checkWalletsCompliance']);
  }

  async checkWalletCompliance(address: string): Promise<void> {
    await this.#keep(async () => [await this.messenger.call('ComplianceService:checkWalletCompliance', address)]);
  }

  async checkWalletsCompliance(addresses: string[]): Promise<void> {
    if (addresses.length === 0) return;
    await this.#keep(() => this.messenger.call('ComplianceService:checkWalletsCompliance', addresses));
  }

  clearState(): void {
    this.#clearings += 1;
    this.update(() => getDefaultComplianceControllerState());
  }

  async #keep(ask: () => Promise<Verdict[]>): Promise<void> {
    const clearings = this.#clearings;
    const verdicts = await ask();
    if (clearings !== this.#clearings) return;
    const checkedAt = Date.now();
    this.update((state) => {
      for (const { address, blocked } of verdicts) {
        state.walletComplianceStatusMap[address] = { address, blocked, checkedAt };
      }
      state.lastCheckedAt = checkedAt;
    });
  }
}

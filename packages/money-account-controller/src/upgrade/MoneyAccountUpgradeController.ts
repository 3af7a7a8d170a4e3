import { BaseController, createProjectLogger } from '@nembra/controller-host';
import { type Hex, isSameHex } from '@nembra/primitives';
import type { MoneyAccountUpgradeControllerMessenger, MoneyAccountUpgradeControllerState } from '../types';
import { associateAddressStep } from './associateAddressStep';
import { MoneyAccountUpgradeStepError, TerminalUpgradeError } from './errors';
import type { UpgradePlan, UpgradeStep } from './steps';
import { registerIntentsStep, signDelegationsStep, upgradeAccountStep } from './upgradeSteps';

const name = 'MoneyAccountUpgradeController';
const log = createProjectLogger('money-account-upgrade-controller');

const STEPS: readonly UpgradeStep[] = [
  associateAddressStep,
  upgradeAccountStep,
  signDelegationsStep,
  registerIntentsStep,
];

const metadata = {
  upgrades: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
};

export const getDefaultMoneyAccountUpgradeControllerState = (): MoneyAccountUpgradeControllerState => ({
  upgrades: {},
});

type Options = {
  messenger: MoneyAccountUpgradeControllerMessenger;
  state?: Partial<MoneyAccountUpgradeControllerState>;
  /** The wallet's own data on the vault's chain; undefined until they are known. */
  getPlan(address: Hex): Promise<UpgradePlan | undefined>;
};

/** Upgrades a money account so that the service can move its money into the vault. */
export class MoneyAccountUpgradeController extends BaseController<
  typeof name,
  MoneyAccountUpgradeControllerState,
  MoneyAccountUpgradeControllerMessenger
> {
  readonly #getPlan: Options['getPlan'];
  readonly #running = new Map<string, Promise<void>>();
  /** Counts the calls of `clearState`: an upgrade from before one must not store its account again. */
  #clearings = 0;

  constructor({ getPlan, messenger, state }: Options) {
    const initial = { ...getDefaultMoneyAccountUpgradeControllerState(), ...state };
    super({ name, metadata, messenger, state: initial });
    this.#getPlan = getPlan;
    messenger.registerMethodActionHandlers(this, ['upgrade', 'clearState']);
  }

  /**
   * Runs the missing steps. Throws a `MoneyAccountUpgradeStepError`; after a terminal one, the upgrade is not tried
   * again.
   */
  upgrade(address: Hex, isWanted: () => boolean = () => true): Promise<void> {
    const key = address.toLowerCase();
    // The first caller may stop wanting the upgrade midway, so the next one checks again for missing steps.
    const before = this.#running.get(key)?.catch(() => undefined);
    const running = (before ?? Promise.resolve()).then(() => this.#run(key, address, isWanted));
    this.#running.set(key, running);
    return running.finally(() => {
      if (this.#running.get(key) === running) this.#running.delete(key);
    });
  }

  clearState(): void {
    this.#clearings += 1;
    this.update(getDefaultMoneyAccountUpgradeControllerState);
  }

  async #run(key: string, address: Hex, isWanted: () => boolean): Promise<void> {
    const clearings = this.#clearings;
    const plan = await this.#getPlan(address);
    if (!plan) return;
    const target = [plan.vault.chainId, plan.vault.boringVault, plan.delegationContract].join(' ').toLowerCase();
    const known = this.state.upgrades[key];
    // A different vault or contract needs a new upgrade.
    if (known?.target === target) return;

    const note = (outcome: 'done' | 'impossible') => {
      if (clearings !== this.#clearings) return;
      this.update((state) => {
        state.upgrades[key] = { target, outcome };
      });
    };
    let step = 'service-details';
    try {
      const redeemer = await this.#findRedeemer(plan);
      for (const { name: stepName, run } of STEPS) {
        if (!isWanted()) return;
        step = stepName;
        log('Upgrade step', stepName, await run({ messenger: this.messenger, address, plan, redeemer }));
      }
      note('done');
    } catch (cause) {
      const error = new MoneyAccountUpgradeStepError(step, cause);
      if (error.terminal) note('impossible');
      throw error;
    }
  }

  /** Only the redeemer's address is taken from the service. The contract that accounts run is chosen by the wallet. */
  async #findRedeemer({ delegationContract, vault: { chainId } }: UpgradePlan): Promise<Hex> {
    const details = await this.messenger.call('KravoApiService:getServiceDetails', [chainId]);
    const [own, ...others] = details;
    // Not a terminal error: the service may have the data later.
    if (!own) throw new Error('The service does not tell who would put the money to work');
    if (others.length > 0 || !isSameHex(own.chainId, chainId)) {
      throw new TerminalUpgradeError('The service answers for other chains than the one that was asked for');
    }
    if (!isSameHex(own.delegationContract, delegationContract)) {
      throw new TerminalUpgradeError("The service wants the account to run a contract that is not the wallet's");
    }
    return own.redeemer;
  }
}

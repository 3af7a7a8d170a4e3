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
  /** What the wallet itself knows of the vault's chain. Nothing while that is not known. */
  getPlan(address: Hex): Promise<UpgradePlan | undefined>;
};

/** Prepares a money account for the service that puts its money to work. */
export class MoneyAccountUpgradeController extends BaseController<
  typeof name,
  MoneyAccountUpgradeControllerState,
  MoneyAccountUpgradeControllerMessenger
> {
  readonly #getPlan: Options['getPlan'];
  readonly #running = new Map<string, Promise<void>>();

  constructor({ getPlan, messenger, state }: Options) {
    const initial = { ...getDefaultMoneyAccountUpgradeControllerState(), ...state };
    super({ name, metadata, messenger, state: initial });
    this.#getPlan = getPlan;
    messenger.registerMethodActionHandlers(this, ['upgrade', 'clearState']);
  }

  /** Does what is still missing. Fails with a `MoneyAccountUpgradeStepError`; a terminal one is not tried again. */
  upgrade(address: Hex, isWanted: () => boolean = () => true): Promise<void> {
    const key = address.toLowerCase();
    // Whoever has begun may have lost interest midway, so the next one looks again for what is missing.
    const before = this.#running.get(key)?.catch(() => undefined);
    const running = (before ?? Promise.resolve()).then(() => this.#run(key, address, isWanted));
    this.#running.set(key, running);
    return running.finally(() => {
      if (this.#running.get(key) === running) this.#running.delete(key);
    });
  }

  clearState(): void {
    this.update(getDefaultMoneyAccountUpgradeControllerState);
  }

  async #run(key: string, address: Hex, isWanted: () => boolean): Promise<void> {
    const plan = await this.#getPlan(address);
    if (!plan) return;
    const target = [plan.vault.chainId, plan.vault.boringVault, plan.delegationContract].join(' ').toLowerCase();
    const known = this.state.upgrades[key];
    // Another vault is another upgrade.
    if (known?.target === target) return;

    const note = (outcome: 'done' | 'impossible') =>
      this.update((state) => {
        state.upgrades[key] = { target, outcome };
      });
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

  /** The service may only say who redeems. What accounts run is for the wallet to say. */
  async #findRedeemer({ delegationContract, vault: { chainId } }: UpgradePlan): Promise<Hex> {
    const details = await this.messenger.call('KravoApiService:getServiceDetails', [chainId]);
    const [own, ...others] = details;
    // A service that knows nothing now may know it later.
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

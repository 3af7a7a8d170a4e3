import type { Caveat, DelegationEnvironment } from '@nembra/delegation-controller';
import type { Hex } from '@nembra/primitives';
import type { MoneyAccountUpgradeControllerMessenger } from '../types';
import type { VaultConfig } from '../vaultConfig';

export type UpgradeStepResult = 'completed' | 'already-done';

/** What the wallet itself knows. Whatever the service names is held against it. */
export type UpgradePlan = {
  vault: VaultConfig;
  kusd: Hex;
  /** The contract that the wallet lets accounts run on the vault's chain. */
  delegationContract: Hex;
  environment: DelegationEnvironment;
};

export type UpgradeStepContext = {
  messenger: MoneyAccountUpgradeControllerMessenger;
  /** The account that is upgraded. */
  address: Hex;
  plan: UpgradePlan;
  /** Who may make the calls that the account allows. */
  redeemer: Hex;
};

/** Looks first whether its work is done already. */
export type UpgradeStep = { name: string; run(context: UpgradeStepContext): Promise<UpgradeStepResult> };

export const equalsIgnoreCase = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase();

export const isSameCaveat = (a: Pick<Caveat, 'enforcer' | 'terms'>, b: Pick<Caveat, 'enforcer' | 'terms'>): boolean =>
  equalsIgnoreCase(a.enforcer, b.enforcer) && equalsIgnoreCase(a.terms, b.terms);

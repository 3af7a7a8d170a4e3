import type { Caveat, DelegationEnvironment } from '@nembra/delegation-controller';
import type { Hex } from '@nembra/primitives';
import type { MoneyAccountUpgradeControllerMessenger } from '../types';
import type { VaultConfig } from '../vaultConfig';

export type UpgradeStepResult = 'completed' | 'already-done';

/** The wallet's own data, against which the service's responses are checked. */
export type UpgradePlan = {
  vault: VaultConfig;
  kusd: Hex;
  /** The contract whose code accounts may run on the vault's chain. */
  delegationContract: Hex;
  environment: DelegationEnvironment;
};

export type UpgradeStepContext = {
  messenger: MoneyAccountUpgradeControllerMessenger;
  address: Hex;
  plan: UpgradePlan;
  /** The address that may make the calls which the account authorises. */
  redeemer: Hex;
};

/** Each step first checks whether it is already done. */
export type UpgradeStep = { name: string; run(context: UpgradeStepContext): Promise<UpgradeStepResult> };

export const equalsIgnoreCase = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase();

export const isSameCaveat = (a: Pick<Caveat, 'enforcer' | 'terms'>, b: Pick<Caveat, 'enforcer' | 'terms'>): boolean =>
  equalsIgnoreCase(a.enforcer, b.enforcer) && equalsIgnoreCase(a.terms, b.terms);

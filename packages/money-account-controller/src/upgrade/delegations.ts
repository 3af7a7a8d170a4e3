import type { StoredDelegation } from '@nembra/authenticated-user-storage';
import {
  type Caveat,
  createAllowedCalldataTerms,
  createAllowedTargetsTerms,
  createRedeemerTerms,
} from '@nembra/delegation-controller';
import { encodeAddress } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import { TerminalUpgradeError } from './errors';
import { equalsIgnoreCase, isSameCaveat, type UpgradePlan } from './steps';

/** `approve(address,uint256)` of kUSD. */
const APPROVE = '0x095ea7b3';
/** `deposit(address,uint256,uint256)` of the Teller contract. */
const DEPOSIT = '0x0efe6a8b';

export type MoneyDelegation = { kind: 'approve-kusd' | 'buy-shares'; caveats: Caveat[] };

/** Returns a check for delegations that only the redeemer can use. */
export function makeHasVedaRedeemerCaveat(enforcer: Hex, redeemer: Hex) {
  const caveat = { enforcer, terms: createRedeemerTerms({ redeemers: [redeemer] }) };
  return ({ signedDelegation }: Pick<StoredDelegation, 'signedDelegation'>): boolean =>
    signedDelegation.caveats.some((one) => isSameCaveat(one, caveat));
}

/**
 * The only two calls that the account authorises: approving the vault for its kUSD, and buying the vault's shares for
 * itself. No redeemer can send the money anywhere else.
 */
export function planDelegations({ environment, kusd, vault }: UpgradePlan, redeemer: Hex): MoneyDelegation[] {
  const only = (target: Hex, selector: Hex, firstArgument: Hex): Caveat[] => [
    toCaveat(environment, 'RedeemerEnforcer', createRedeemerTerms({ redeemers: [redeemer] })),
    toCaveat(environment, 'AllowedTargetsEnforcer', createAllowedTargetsTerms({ targets: [target] })),
    toCaveat(
      environment,
      'AllowedCalldataEnforcer',
      createAllowedCalldataTerms({ startIndex: 0, value: `${selector}${encodeAddress(firstArgument)}` }),
    ),
    // The calls must not send any coins of the account.
    toCaveat(environment, 'ValueLteEnforcer', `0x${'0'.repeat(64)}`),
  ];
  return [
    { kind: 'approve-kusd', caveats: only(kusd, APPROVE, vault.boringVault) },
    { kind: 'buy-shares', caveats: only(vault.tellerAddress, DEPOSIT, kusd) },
  ];
}

function toCaveat({ caveatEnforcers }: UpgradePlan['environment'], name: string, terms: Hex): Caveat {
  const enforcer = caveatEnforcers[name];
  // Without one of its limits, a delegation would allow too much.
  if (!enforcer) throw new TerminalUpgradeError(`${name} is not on the vault's chain`);
  return { enforcer, terms, args: '0x' };
}

/** Whether the stored delegation has exactly the planned limits. */
export const isPlanned =
  (address: Hex, { caveats }: MoneyDelegation) =>
  ({ signedDelegation }: Pick<StoredDelegation, 'signedDelegation'>): boolean =>
    equalsIgnoreCase(signedDelegation.delegator, address) &&
    signedDelegation.caveats.length === caveats.length &&
    caveats.every((caveat) => signedDelegation.caveats.some((one) => isSameCaveat(one, caveat)));

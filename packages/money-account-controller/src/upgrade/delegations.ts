import type { StoredDelegation } from '@nembra/authenticated-user-storage';
import {
  type Caveat,
  createAllowedCalldataTerms,
  createAllowedTargetsTerms,
  createRedeemerTerms,
} from '@nembra/delegation-controller';
import type { Hex } from '@nembra/primitives';
import { TerminalUpgradeError } from './errors';
import { equalsIgnoreCase, isSameCaveat, type UpgradePlan } from './steps';

/** `approve(address,uint256)` of kUSD. */
const APPROVE = '0x095ea7b3';
/** `deposit(address,uint256,uint256)` of the Teller. */
const DEPOSIT = '0x0efe6a8b';

export type MoneyDelegation = { kind: 'approve-kusd' | 'buy-shares'; caveats: Caveat[] };

/** Recognises a delegation that only the redeemer can use. */
export function makeHasVedaRedeemerCaveat(enforcer: Hex, redeemer: Hex) {
  const caveat = { enforcer, terms: createRedeemerTerms({ redeemers: [redeemer] }) };
  return ({ signedDelegation }: Pick<StoredDelegation, 'signedDelegation'>): boolean =>
    signedDelegation.caveats.some((one) => isSameCaveat(one, caveat));
}

/**
 * All that the account ever allows: that its kUSD is shown to the vault, and that the vault's shares are bought with it, which
 * are the account's own. Whoever the redeemer is, no money can go anywhere else.
 */
export function planDelegations({ environment, kusd, vault }: UpgradePlan, redeemer: Hex): MoneyDelegation[] {
  const only = (target: Hex, selector: Hex, firstArgument: Hex): Caveat[] => [
    toCaveat(environment, 'RedeemerEnforcer', createRedeemerTerms({ redeemers: [redeemer] })),
    toCaveat(environment, 'AllowedTargetsEnforcer', createAllowedTargetsTerms({ targets: [target] })),
    toCaveat(
      environment,
      'AllowedCalldataEnforcer',
      createAllowedCalldataTerms({ startIndex: 0, value: `${selector}${toWord(firstArgument)}` }),
    ),
    // Coins that the account may come to hold stay where they are.
    toCaveat(environment, 'ValueLteEnforcer', `0x${'0'.repeat(64)}`),
  ];
  return [
    { kind: 'approve-kusd', caveats: only(kusd, APPROVE, vault.boringVault) },
    { kind: 'buy-shares', caveats: only(vault.tellerAddress, DEPOSIT, kusd) },
  ];
}

const toWord = (address: Hex) => address.slice(2).toLowerCase().padStart(64, '0');

function toCaveat({ caveatEnforcers }: UpgradePlan['environment'], name: string, terms: Hex): Caveat {
  const enforcer = caveatEnforcers[name];
  // Without one of its limits a delegation would allow too much.
  if (!enforcer) throw new TerminalUpgradeError(`${name} is not on the vault's chain`);
  return { enforcer, terms, args: '0x' };
}

/** Whether the stored delegation is the planned one, limits and all. */
export const isPlanned =
  (address: Hex, { caveats }: MoneyDelegation) =>
  ({ signedDelegation }: Pick<StoredDelegation, 'signedDelegation'>): boolean =>
    equalsIgnoreCase(signedDelegation.delegator, address) &&
    signedDelegation.caveats.length === caveats.length &&
    caveats.every((caveat) => signedDelegation.caveats.some((one) => isSameCaveat(one, caveat)));

/*
 * Builds the caveats that enforce a spending permission, for tokens and for the native currency,
 * each as a periodic amount, a one-time allowance or a stream. A builder first has a reader check
 * the data and turn hex amounts into bigints, then encodes the result as terms. `toCaveats` pairs
 * these terms with a guard that shuts off the other way to spend: token permissions may send no
 * native value, and native ones may carry no calldata. Invalid data throws before a caveat is
 * made.
 */
import {
  type Caveat,
  createERC20StreamingTerms,
  createERC20TokenPeriodTransferTerms,
  createExactCalldataTerms,
  createNativeTokenPeriodTransferTerms,
  createNativeTokenStreamingTerms,
  createValueLteTerms,
} from '@nembra/delegation-controller';
import type { Hex } from '@nembra/primitives';
import { MAX_PERIOD_DURATION, UINT256_MAX } from './constants';
import type { ContractAddresses, PermissionData, PermissionType } from './types';

type Request = { permission: { data: PermissionData }; contracts: ContractAddresses };
/**
 * The condition that must hold, and the message for when it does not.
 */
type Check = [isValid: boolean, message: string];

/**
 * A missing amount becomes zero, which the checks then treat like a given zero.
 */
const amountOf = (amount: Hex | undefined) => BigInt(amount ?? '0x0');

function assertValid(permissionType: PermissionType, checks: Check[]): void {
  // Only the first broken check is reported, so the order of the list decides which message
  // appears.
  const broken = checks.find(([isValid]) => !isValid);
  if (broken) throw new Error(`Invalid ${permissionType} permission: ${broken[1]}`);
}

/**
 * The spending limit comes first and the guard second. Neither caveat has arguments.
 */
const toCaveats = (enforcer: Hex, terms: Hex, guard: [enforcer: Hex, terms: Hex]): Caveat[] => [
  { enforcer, terms, args: '0x' },
  { enforcer: guard[0], terms: guard[1], args: '0x' },
];
/**
 * A maximum of zero means that a token transfer cannot also move native currency.
 */
const noValue = ({ valueLteEnforcer }: ContractAddresses): [Hex, Hex] => [
  valueLteEnforcer,
  createValueLteTerms({ maxValue: 0n }),
];
/**
 * Requires empty calldata, so the native amount can be sent but no contract function called with
 * it.
 */
const noData = ({ exactCalldataEnforcer }: ContractAddresses): [Hex, Hex] => [
  exactCalldataEnforcer,
  createExactCalldataTerms({ calldata: '0x' }),
];

/**
 * Missing numbers default to zero and fail the checks for positive ones, so no field is optional
 * in effect.
 */
function readPeriod({ periodAmount, periodDuration = 0, startTime = 0 }: PermissionData, type: PermissionType) {
  const amount = amountOf(periodAmount);
  assertValid(type, [
    [amount !== 0n, 'periodAmount must be a positive number.'],
    [periodDuration > 0, 'periodDuration must be a positive number.'],
    [periodDuration <= MAX_PERIOD_DURATION, 'periodDuration must be less than or equal to MAX_PERIOD_DURATION.'],
    [startTime > 0, 'startTime must be a positive number.'],
  ]);
  // The start time changes its name here to the one that the terms builders take.
  return { periodAmount: amount, periodDuration, startDate: startTime };
}

/**
 * An allowance is a period transfer whose period practically never ends, so the amount is not
 * renewed. The limit on the duration in `readPeriod` therefore does not apply here.
 */
function readAllowance({ allowanceAmount, startTime = 0 }: PermissionData, type: PermissionType) {
  const amount = amountOf(allowanceAmount);
  assertValid(type, [
    [amount !== 0n, 'allowanceAmount must be a positive number.'],
    [startTime > 0, 'startTime must be a positive number.'],
  ]);
  return { periodAmount: amount, periodDuration: UINT256_MAX, startDate: startTime };
}

/**
 * The initial amount may be zero or missing, but the maximum must exceed it: with 5 at the start,
 * a maximum of 5 is refused and 6 passes. A missing maximum counts as zero and is refused.
 */
function readStream(data: PermissionData, type: PermissionType) {
  const { startTime = 0 } = data;
  const [initialAmount, maxAmount, amountPerSecond] = [
    amountOf(data.initialAmount),
    amountOf(data.maxAmount),
    amountOf(data.amountPerSecond),
  ];
  assertValid(type, [
    [maxAmount > initialAmount, 'maxAmount must be greater than initialAmount.'],
    [amountPerSecond !== 0n, 'amountPerSecond must be a positive number.'],
    [startTime > 0, 'startTime must be a positive number.'],
  ]);
  return { initialAmount, maxAmount, amountPerSecond, startTime };
}

const tokenOf = ({ tokenAddress }: PermissionData): Hex => {
  if (!tokenAddress) throw new Error('The permission names no token');
  return tokenAddress;
};

export function createErc20TokenPeriodicCaveats({ permission: { data }, contracts }: Request): Caveat[] {
  // The amounts are checked before the token, so data that lacks both reports the amount.
  const period = readPeriod(data, 'erc20-token-periodic');
  const terms = createERC20TokenPeriodTransferTerms({ tokenAddress: tokenOf(data), ...period });
  return toCaveats(contracts.erc20PeriodTransferEnforcer, terms, noValue(contracts));
}

/**
 * Uses the same enforcer and terms as the periodic permission; only the duration tells them apart.
 */
export function createErc20TokenAllowanceCaveats({ permission: { data }, contracts }: Request): Caveat[] {
  const period = readAllowance(data, 'erc20-token-allowance');
  const terms = createERC20TokenPeriodTransferTerms({ tokenAddress: tokenOf(data), ...period });
  return toCaveats(contracts.erc20PeriodTransferEnforcer, terms, noValue(contracts));
}

export function createErc20TokenStreamCaveats({ permission: { data }, contracts }: Request): Caveat[] {
  const stream = readStream(data, 'erc20-token-stream');
  const terms = createERC20StreamingTerms({ tokenAddress: tokenOf(data), ...stream });
  return toCaveats(contracts.erc20StreamingEnforcer, terms, noValue(contracts));
}

/**
 * Native terms name no token, so `tokenOf` is not needed.
 */
export function createNativeTokenPeriodicCaveats({ permission: { data }, contracts }: Request): Caveat[] {
  const terms = createNativeTokenPeriodTransferTerms(readPeriod(data, 'native-token-periodic'));
  return toCaveats(contracts.nativeTokenPeriodTransferEnforcer, terms, noData(contracts));
}

export function createNativeTokenAllowanceCaveats({ permission: { data }, contracts }: Request): Caveat[] {
  const terms = createNativeTokenPeriodTransferTerms(readAllowance(data, 'native-token-allowance'));
  return toCaveats(contracts.nativeTokenPeriodTransferEnforcer, terms, noData(contracts));
}

/**
 * The stream has an enforcer of its own, but the same guard against calldata as the other native
 * permissions.
 */
export function createNativeTokenStreamCaveats({ permission: { data }, contracts }: Request): Caveat[] {
  const terms = createNativeTokenStreamingTerms(readStream(data, 'native-token-stream'));
  return toCaveats(contracts.nativeTokenStreamingEnforcer, terms, noData(contracts));
}

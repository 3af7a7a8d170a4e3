/*
 * Builds one decoder config per permission type: which enforcers its caveats must or may contain,
 * and how their terms become checked data. The `decode...` factories take `isToken` and return a
 * validator that first checks the guard caveat, then decodes the main caveat and tests its ranges.
 * `makeConfig` joins such a validator with enforcer names, and resolves the names once contract
 * addresses are given. Periodic and allowance permissions share the same enforcers, so their
 * duration checks must stay disjoint for a set of caveats to have a single reading.
 */
import {
  type Caveat,
  decodeApprovalRevocationTerms,
  decodeERC20StreamingTerms,
  decodeERC20TokenPeriodTransferTerms,
  decodeNativeTokenPeriodTransferTerms,
  decodeNativeTokenStreamingTerms,
  splitTerms,
} from '@nembra/delegation-controller';
import { type Hex, toChecksumAddress, toHex } from '@nembra/primitives';
import { MAX_PERIOD_DURATION, UINT256_MAX } from './constants';
import {
  erc20PayeeRuleDecoder,
  expiryRuleDecoder,
  getTermsByEnforcer,
  nativePayeeRuleDecoder,
  redeemerRuleDecoder,
} from './rules';
import type { ContractAddresses, EnforcerName, PermissionData, PermissionDecoderConfig, PermissionType } from './types';

/**
 * A full 32-byte zero as text. It is compared as a string, so a shorter zero such as `0x0` does
 * not equal it.
 */
const ZERO_WORD: Hex = `0x${'0'.repeat(64)}`;

type Validate = PermissionDecoderConfig['validateAndDecodeData'];
type Check = [isValid: boolean, message: string];

/** Throws for the first failed check. */
function assertValid(permissionType: PermissionType, checks: Check[]): void {
  // The order of the checks decides which message is reported when several fail. Their conditions
  // are all computed before this call, so none may rely on an earlier one having passed.
  const broken = checks.find(([isValid]) => !isValid);
  if (broken) throw new Error(`Invalid ${permissionType} terms: ${broken[1]}`);
}

/**
 * Leaves `throwIfNotFound` at its default, so a missing or repeated caveat throws here instead of
 * giving null.
 */
const termsOf = (caveats: Caveat[], enforcer: Hex) => getTermsByEnforcer({ caveats, enforcer });

/** A token call must not send coins, and a coin transfer must not contain data. */
function assertGuard(caveats: Caveat[], addresses: ContractAddresses, isToken: boolean): void {
  // Both guard enforcers are in the required lists built by `nativeWith` and `tokenWith`. Removing
  // one from there would make this lookup throw for that kind.
  if (isToken) {
    const isZero = termsOf(caveats, addresses.valueLteEnforcer) === ZERO_WORD;
    if (!isZero) throw new Error(`Invalid value-lte terms: must be ${ZERO_WORD}`);
  } else if (termsOf(caveats, addresses.exactCalldataEnforcer) !== '0x') {
    throw new Error('Invalid exact-calldata terms: must be 0x');
  }
}

function decodeAllowance(isToken: boolean): Validate {
  const type = isToken ? 'erc20-token-allowance' : 'native-token-allowance';
  // Byte widths of the packed fields: amount, duration and start are 32 bytes each, and a token
  // puts its 20-byte address in front. The sum must equal `byteCount`: 20 + 3 * 32 = 116, or 3 *
  // 32 = 96.
  const lengths = isToken ? [20, 32, 32, 32] : [32, 32, 32];
  const byteCount = isToken ? 116 : 96;
  return (caveats, addresses) => {
    assertGuard(caveats, addresses, isToken);
    const { erc20PeriodTransferEnforcer, nativeTokenPeriodTransferEnforcer } = addresses;
    const terms = termsOf(caveats, isToken ? erc20PeriodTransferEnforcer : nativeTokenPeriodTransferEnforcer);
    // Two characters for `0x` plus two per byte: 234 for a token, 194 for the native coin. This
    // runs before the split, so that the fixed widths fall on the real field borders.
    assertValid(type, [[terms.length === 2 + byteCount * 2, `expected ${byteCount} bytes`]]);
    const pieces = splitTerms(terms, lengths);
    // Skips the token address, so both layouts continue with the same three fields. A missing
    // duration would become `0x0` and fail the UINT256_MAX check below.
    const [allowanceAmount = '0x', duration = '0x0', start = '0x0'] = pieces.slice(isToken ? 1 : 0);
    const startTime = Number(start);
    // The duration is compared as a bigint because a number cannot hold 2^256 - 1 exactly. This
    // equality is what separates an allowance from a periodic permission.
    assertValid(type, [
      [BigInt(duration) === UINT256_MAX, 'periodDuration must be UINT256_MAX'],
      [startTime !== 0, 'startTime must be a positive number'],
      [allowanceAmount !== ZERO_WORD, 'allowanceAmount must be a positive number'],
    ]);
    // The amount stays the full 32-byte word, so 10 is returned as `0x` with 63 zeros and an `a`,
    // whereas the periodic decoder returns `0xa`. Spreading `false` adds no field for the native
    // coin.
    return { ...(isToken && { tokenAddress: pieces[0] }), allowanceAmount, startTime };
  };
}

function decodePeriodic(isToken: boolean): Validate {
  const type = isToken ? 'erc20-token-periodic' : 'native-token-periodic';
  return (caveats, addresses) => {
    assertGuard(caveats, addresses, isToken);
    // `token` collects whatever the chosen decoder returns besides the three named fields, which
    // is how `tokenAddress` reaches the result for an ERC-20 permission.
    const { periodAmount, periodDuration, startDate, ...token } = isToken
      ? decodeERC20TokenPeriodTransferTerms(termsOf(caveats, addresses.erc20PeriodTransferEnforcer))
      : decodeNativeTokenPeriodTransferTerms(termsOf(caveats, addresses.nativeTokenPeriodTransferEnforcer));
    // The upper limit is inclusive: ten years of 365 days, or 315,360,000 seconds. An allowance's
    // UINT256_MAX duration lies far above it, so this validator rejects terms that
    // `decodeAllowance` accepts.
    assertValid(type, [
      [periodAmount !== 0n, 'periodAmount must be a positive number'],
      [periodDuration !== 0, 'periodDuration must be a positive number'],
      [periodDuration <= MAX_PERIOD_DURATION, 'periodDuration must be less than or equal to MAX_PERIOD_DURATION'],
      [startDate !== 0, 'startTime must be a positive number'],
    ]);
    // Amounts become hex strings, as `PermissionData` requires, and `startDate` is renamed to the
    // `startTime` that the other kinds use.
    return { ...token, periodAmount: toHex(periodAmount), periodDuration, startTime: startDate };
  };
}

function decodeStream(isToken: boolean): Validate {
  const type = isToken ? 'erc20-token-stream' : 'native-token-stream';
  return (caveats, addresses) => {
    assertGuard(caveats, addresses, isToken);
    const { initialAmount, maxAmount, amountPerSecond, startTime, ...token } = isToken
      ? decodeERC20StreamingTerms(termsOf(caveats, addresses.erc20StreamingEnforcer))
      : decodeNativeTokenStreamingTerms(termsOf(caveats, addresses.nativeTokenStreamingEnforcer));
    // The first comparison is strict: an initial amount of 100 with a maximum of 100 is refused,
    // because nothing would be left to stream.
    assertValid(type, [
      [maxAmount > initialAmount, 'maxAmount must be greater than initialAmount'],
      [amountPerSecond !== 0n, 'amountPerSecond must be a positive number'],
      [startTime !== 0, 'startTime must be a positive number'],
    ]);
    // The arrow function keeps the index that `map` also passes from reaching `toHex` as a second
    // argument.
    const [initial, max, perSecond] = [initialAmount, maxAmount, amountPerSecond].map((amount) => toHex(amount));
    return { ...token, initialAmount: initial, maxAmount: max, amountPerSecond: perSecond, startTime };
  };
}

/**
 * Has no guard caveat and adds no range checks; the decoded terms become the permission data as
 * they are.
 */
const decodeRevocation: Validate = (caveats, { approvalRevocationEnforcer }): PermissionData =>
  decodeApprovalRevocationTerms(termsOf(caveats, approvalRevocationEnforcer));

type Kind = {
  permissionType: PermissionType;
  required: EnforcerName[];
  optional: EnforcerName[];
  rules: PermissionDecoderConfig['rules'];
  validateAndDecodeData: Validate;
};

/**
 * For a plain coin transfer the recipient is the call's target, so the payee rule reads the
 * allowed targets.
 */
const NATIVE = {
  optional: ['timestampEnforcer', 'redeemerEnforcer', 'allowedTargetsEnforcer'],
  rules: [expiryRuleDecoder, redeemerRuleDecoder, nativePayeeRuleDecoder],
} satisfies Partial<Kind>;
/**
 * A token transfer targets the token contract and names the recipient in its calldata, so the
 * payee rule reads the allowed calldata instead.
 */
const TOKEN = {
  optional: ['timestampEnforcer', 'redeemerEnforcer', 'allowedCalldataEnforcer'],
  rules: [expiryRuleDecoder, redeemerRuleDecoder, erc20PayeeRuleDecoder],
} satisfies Partial<Kind>;
const nativeWith = (enforcer: EnforcerName): EnforcerName[] => [enforcer, 'exactCalldataEnforcer', 'nonceEnforcer'];
const tokenWith = (enforcer: EnforcerName): EnforcerName[] => [enforcer, 'valueLteEnforcer', 'nonceEnforcer'];

/**
 * Takes the kind first and the addresses later, so the exported factories exist at import time and
 * can be applied to the contracts of different chains.
 */
const makeConfig =
  ({ permissionType, required, optional, rules, validateAndDecodeData }: Kind) =>
  (given: ContractAddresses): PermissionDecoderConfig => {
    // Must come before the map and list below are filled: caveat enforcers are matched against
    // these addresses by exact string equality, in checksum form.
    const contractAddresses = checksumEnforcerAddresses(given);
    return {
      permissionType,
      contractAddresses,
      requiredEnforcers: new Map(required.map((name) => [contractAddresses[name], 1])),
      optionalEnforcers: optional.map((name) => contractAddresses[name]),
      rules,
      validateAndDecodeData,
    };
  };

export const makeNativeTokenStreamDecoderConfig = makeConfig({
  ...NATIVE,
  permissionType: 'native-token-stream',
  required: nativeWith('nativeTokenStreamingEnforcer'),
  validateAndDecodeData: decodeStream(false),
});
export const makeNativeTokenPeriodicDecoderConfig = makeConfig({
  ...NATIVE,
  permissionType: 'native-token-periodic',
  required: nativeWith('nativeTokenPeriodTransferEnforcer'),
  validateAndDecodeData: decodePeriodic(false),
});
/**
 * Requires the same enforcers as the periodic kind, so both become candidates for the same caveats
 * and the validators decide between them.
 */
export const makeNativeTokenAllowanceDecoderConfig = makeConfig({
  ...NATIVE,
  permissionType: 'native-token-allowance',
  required: nativeWith('nativeTokenPeriodTransferEnforcer'),
  validateAndDecodeData: decodeAllowance(false),
});
export const makeErc20TokenStreamDecoderConfig = makeConfig({
  ...TOKEN,
  permissionType: 'erc20-token-stream',
  required: tokenWith('erc20StreamingEnforcer'),
  validateAndDecodeData: decodeStream(true),
});
export const makeErc20TokenPeriodicDecoderConfig = makeConfig({
  ...TOKEN,
  permissionType: 'erc20-token-periodic',
  required: tokenWith('erc20PeriodTransferEnforcer'),
  validateAndDecodeData: decodePeriodic(true),
});
export const makeErc20TokenAllowanceDecoderConfig = makeConfig({
  ...TOKEN,
  permissionType: 'erc20-token-allowance',
  required: tokenWith('erc20PeriodTransferEnforcer'),
  validateAndDecodeData: decodeAllowance(true),
});
export const makeTokenApprovalRevocationDecoderConfig = makeConfig({
  permissionType: 'token-approval-revocation',
  required: ['approvalRevocationEnforcer', 'nonceEnforcer'],
  optional: ['timestampEnforcer'],
  rules: [expiryRuleDecoder],
  validateAndDecodeData: decodeRevocation,
});

/**
 * A new permission type takes part in decoding once its factory is listed here. The order does not
 * affect which type is chosen, since the selection demands a single successful decoder.
 */
export function makePermissionDecoderConfigs(contractAddresses: ContractAddresses): PermissionDecoderConfig[] {
  return [
    makeNativeTokenStreamDecoderConfig,
    makeNativeTokenPeriodicDecoderConfig,
    makeNativeTokenAllowanceDecoderConfig,
    makeErc20TokenStreamDecoderConfig,
    makeErc20TokenPeriodicDecoderConfig,
    makeErc20TokenAllowanceDecoderConfig,
    makeTokenApprovalRevocationDecoderConfig,
  ].map((make) => make(contractAddresses));
}

export function checksumEnforcerAddresses(addresses: ContractAddresses): ContractAddresses {
  const entries = Object.entries(addresses).map(([name, address]) => [name, toChecksumAddress(address)]);
  return Object.fromEntries(entries) as ContractAddresses;
}

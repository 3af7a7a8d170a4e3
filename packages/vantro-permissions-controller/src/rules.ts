/*
 * Reads the optional limits of a permission (expiry, payee and redeemer) from its caveats. The
 * rule decoders share one lookup, `getTermsByEnforcer`, and one contract: null when the caveat is
 * absent, a rule when it is well formed, an error when it is not. The lookup compares addresses as
 * strings, so both the caveats and the contract addresses must already be normalised.
 */
import {
  type Caveat,
  decodeAllowedCalldataTerms,
  decodeAllowedTargetsTerms,
  decodeRedeemerTerms,
  decodeTimestampTerms,
} from '@nembra/delegation-controller';
import { type Hex, toChecksumAddress } from '@nembra/primitives';
import {
  EXECUTION_PERMISSION_EXPIRY_RULE_TYPE,
  EXECUTION_PERMISSION_PAYEE_RULE_TYPE,
  EXECUTION_PERMISSION_REDEEMER_RULE_TYPE,
} from './constants';
import type { RuleDecoder } from './types';

type TermsRequest = { caveats: Caveat[]; enforcer: Hex };

/** The terms of the only caveat with this enforcer. Addresses must be in checksum form. */
export function getTermsByEnforcer(request: TermsRequest & { throwIfNotFound?: true }): Hex;
/**
 * With a flag that may be false, the result type includes null, so the caller has to handle an
 * absent caveat.
 */
export function getTermsByEnforcer(request: TermsRequest & { throwIfNotFound: boolean }): Hex | null;
export function getTermsByEnforcer({
  caveats,
  enforcer,
  throwIfNotFound = true,
}: TermsRequest & { throwIfNotFound?: boolean }): Hex | null {
  const [found, ...others] = caveats.filter((caveat) => caveat.enforcer === enforcer);
  // Repetition throws even when `throwIfNotFound` is false. Choosing one of two caveats would hide
  // the other limit.
  if (others.length > 0) throw new Error(`Invalid caveats: multiple caveats found matching enforcer ${enforcer}`);
  if (found) return found.terms;
  if (throwIfNotFound) throw new Error(`Invalid caveats: no caveat found matching enforcer ${enforcer}`);
  return null;
}

/**
 * `0x` plus 64 hex digits, so 32 bytes.
 */
const TIMESTAMP_TERMS_LENGTH = 66;

export const expiryRuleDecoder: RuleDecoder = ({ caveats, contractAddresses: { timestampEnforcer: enforcer } }) => {
  const terms = getTermsByEnforcer({ caveats, enforcer, throwIfNotFound: false });
  if (terms === null) return null;
  if (terms.length !== TIMESTAMP_TERMS_LENGTH) throw new Error('Invalid TimestampEnforcer terms length');
  const { afterThreshold, beforeThreshold: timestamp } = decodeTimestampTerms(terms);
  // The negated comparison also rejects NaN. Having no expiry is expressed by leaving the caveat
  // out, not by a zero timestamp.
  if (!(timestamp > 0)) throw new Error('Invalid expiry: timestampBeforeThreshold must be greater than 0');
  // A rule has room for a single timestamp, so a permission that starts to apply later cannot be
  // expressed and is refused.
  if (afterThreshold !== 0) throw new Error('Invalid expiry: timestampAfterThreshold must be 0');
  return { type: EXECUTION_PERMISSION_EXPIRY_RULE_TYPE, data: { timestamp } };
};

const PAYEE_IS_REQUIRED = 'Invalid payee caveats: payee enforcer may not be a required caveat';
/** The first argument of a call follows the four bytes of its method. */
const FIRST_ARGUMENT = 4;
const WORD_LENGTH = 66;

export const erc20PayeeRuleDecoder: RuleDecoder = ({ caveats, contractAddresses, requiredEnforcers }) => {
  const { allowedCalldataEnforcer: enforcer } = contractAddresses;
  // Tests the permission type's configuration, not the caveats, and so runs before the lookup.
  // Payee enforcers belong in the optional list of a config.
  if (requiredEnforcers.has(enforcer)) throw new Error(PAYEE_IS_REQUIRED);
  const terms = getTermsByEnforcer({ caveats, enforcer, throwIfNotFound: false });
  if (terms === null) return null;
  const { startIndex, value } = decodeAllowedCalldataTerms(terms);
  // Arguments are 32 bytes each, so index 4 is the recipient of an ERC-20 transfer, while index 36
  // would be the amount.
  if (startIndex !== FIRST_ARGUMENT) {
    throw new Error('Invalid payee caveat: AllowedCalldataEnforcer startIndex must be 4');
  }
  // A shorter value would fix only part of the argument, and a longer one would also cover the
  // next.
  if (value.length !== WORD_LENGTH) {
    throw new Error('Invalid payee caveat: AllowedCalldataEnforcer value must be 32 bytes long');
  }
  // An address fills the last 20 bytes of its 32-byte word, so the last 40 of the 64 digits are
  // kept.
  const address = toChecksumAddress(`0x${value.slice(-40)}`) as Hex;
  return { type: EXECUTION_PERMISSION_PAYEE_RULE_TYPE, data: { addresses: [address] } };
};

export const nativePayeeRuleDecoder: RuleDecoder = ({ caveats, contractAddresses, requiredEnforcers }) => {
  const { allowedTargetsEnforcer: enforcer } = contractAddresses;
  if (requiredEnforcers.has(enforcer)) throw new Error(PAYEE_IS_REQUIRED);
  const terms = getTermsByEnforcer({ caveats, enforcer, throwIfNotFound: false });
  if (terms === null) return null;
  // Several targets may be listed, so this rule can hold more than one address, unlike the ERC-20
  // payee rule.
  return { type: EXECUTION_PERMISSION_PAYEE_RULE_TYPE, data: { addresses: decodeAllowedTargetsTerms(terms).targets } };
};

export const redeemerRuleDecoder: RuleDecoder = ({ caveats, contractAddresses: { redeemerEnforcer: enforcer } }) => {
  const terms = getTermsByEnforcer({ caveats, enforcer, throwIfNotFound: false });
  if (terms === null) return null;
  return { type: EXECUTION_PERMISSION_REDEEMER_RULE_TYPE, data: { addresses: decodeRedeemerTerms(terms).redeemers } };
};

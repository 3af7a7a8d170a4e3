/*
 * Turns the back end's untyped answers about referrals into checked values, and decides whether a
 * wallet has been bound as requested. Both parsers build a new object from the fields they name,
 * so additional fields in an answer are dropped. They throw at the first field that fails, and
 * never return a partial result. The binding check works on a profile that has been parsed before,
 * and judges it by its flags and its inviter.
 */
import { areAddressesEqual, withoutUndefined } from '@nembra/primitives';
import {
  isAbsent,
  isPositiveInteger,
  isVornAddress,
  readOptional,
  requireVornAddress,
  requireVornBoolean,
  requireVornChainId,
  requireVornObject,
  requireVornString,
  requireVornWholeNumber,
} from './fields';
import { invalidVornField, VornApiError } from './VornApiError';

/** With OPTIONAL_DEFAULT_ROOT, a sign-in without an inviter binds the wallet to the root permanently. */
const VORN_REFERRAL_MODES = ['OPTIONAL', 'OPTIONAL_DEFAULT_ROOT', 'REQUIRED'] as const;
export type VornReferralMode = (typeof VORN_REFERRAL_MODES)[number];

/** Why a sign-in was refused because of its inviter. */
export const VornReferralErrorCode = {
  InviterRequired: 'REFERRAL_INVITER_REQUIRED',
  SelfInvite: 'REFERRAL_SELF_INVITE',
  InvalidAddress: 'REFERRAL_INVALID_ADDRESS',
  InviterNotPlatformUser: 'REFERRAL_INVITER_NOT_PLATFORM_USER',
  InviterNotEligible: 'REFERRAL_INVITER_NOT_ELIGIBLE',
} as const;

export type VornReferralConfig = {
  invitationRequired: boolean;
  mode: VornReferralMode;
  inputType: 'EVM_WALLET_ADDRESS';
  chainId: number;
  network: string;
  rootConfigured: boolean;
  /**
   * Present exactly when `rootConfigured` is true; parseReferralConfig refuses any other
   * combination.
   */
  rootWallet?: string;
  maxDepth: number;
  policyVersion: string;
  immutableBindings: true;
};

export type VornReferralProfile = {
  wallet: string;
  chainId: number;
  network: string;
  inviterWallet?: string;
  depth?: number;
  bound: boolean;
  isRoot: boolean;
  immutable: boolean;
};

export const isValidVornReferralAddress: (text: unknown) => boolean = isVornAddress;

/** Whether the wallet has a position in the tree, so that it needs no inviter. */
export const isInVornTree = ({ bound, isRoot }: VornReferralProfile) => bound || isRoot;

export function parseReferralConfig(answer: unknown): VornReferralConfig {
  const label = 'referral configuration';
  const data = requireVornObject(answer, label);
  const { inputType, maxDepth, immutableBindings } = data;
  // Searching the list gives the unknown input the type of a known mode without a cast. An unknown
  // mode becomes undefined and is refused below.
  const mode = VORN_REFERRAL_MODES.find((known) => known === data.mode);
  // The answer states the same rule twice, and both must agree: REQUIRED demands a flag of true,
  // the two optional modes demand false. A missing flag is undefined, so it fails with every mode.
  const invitationRequired = mode === 'REQUIRED';
  if (!mode || data.invitationRequired !== invitationRequired || inputType !== 'EVM_WALLET_ADDRESS') {
    throw invalidVornField(label);
  }
  const chainId = requireVornChainId(data.chainId, label);
  const network = requireVornString(data.network, `${label} network`);
  const rootConfigured = requireVornBoolean(data.rootConfigured, `${label} rootConfigured`);
  const rootWallet = readRootWallet(data.rootWallet, `${label} rootWallet`);
  // The flag and the address must come together. A `rootWallet` of two spaces is read as
  // undefined, so with `rootConfigured` true this compares true with false and throws.
  if (rootConfigured !== (rootWallet !== undefined)) {
    throw new VornApiError('Inconsistent VORN referral root configuration');
  }
  if (!isPositiveInteger(maxDepth)) throw invalidVornField(`${label} maxDepth`);
  if (immutableBindings !== true) throw new VornApiError('VORN referral bindings must be immutable');
  const policyVersion = requireVornString(data.policyVersion, 'configuration policyVersion');
  const tree = { chainId, network, rootConfigured, rootWallet, maxDepth };
  return withoutUndefined({ invitationRequired, mode, inputType, ...tree, policyVersion, immutableBindings });
}

export function parseVornReferralProfile(
  answer: unknown,
  expected: Pick<VornReferralProfile, 'wallet' | 'chainId' | 'network'>,
): VornReferralProfile {
  const label = 'referral profile';
  const data = requireVornObject(answer, label);
  const profile = withoutUndefined({
    wallet: requireVornAddress(data.wallet, `${label} wallet`),
    chainId: requireVornChainId(data.chainId, `${label} chainId`),
    network: requireVornString(data.network, `${label} network`),
    inviterWallet: readOptional(requireVornAddress, data.inviterWallet, `${label} inviterWallet`),
    depth: readOptional(requireVornWholeNumber, data.depth, `${label} depth`),
    bound: requireVornBoolean(data.bound, `${label} bound`),
    isRoot: requireVornBoolean(data.isRoot, `${label} isRoot`),
    immutable: requireVornBoolean(data.immutable, `${label} immutable`),
  });
  const { wallet, chainId, network } = profile;
  // The wallet may be written in another case, but the network must be identical: 'OP' is refused
  // where 'op' is expected.
  if (!areAddressesEqual(wallet, expected.wallet) || chainId !== expected.chainId || network !== expected.network) {
    throw new VornApiError('VORN referral profile does not match the session');
  }
  return profile;
}

/** Throws unless the back end has bound the wallet as requested. */
export function checkVornBinding(
  profile: VornReferralProfile,
  { inviter, isInvitationRequired }: { inviter?: string; isInvitationRequired: boolean },
): void {
  const { bound, isRoot, immutable, inviterWallet } = profile;
  // With an inviter, the wallet must be bound to exactly that address, and a root is refused even
  // if it is marked as bound. An empty inviter counts as none and falls through to the check
  // below.
  if (inviter) {
    if (bound && !isRoot && immutable && areAddressesEqual(inviterWallet, inviter)) return;
    throw new Error('VORN referral binding does not match the requested inviter');
  }
  // Without an inviter, an unbound wallet is an error only if an invitation is required. A root
  // passes even then, because it needs no inviter.
  if (isInvitationRequired && !isInVornTree(profile)) throw new Error('Required VORN referral binding was not created');
}

/**
 * Reads a blank address as no root, so that '' and '  ' have the same effect as an absent field.
 * Other text is checked without its surrounding spaces, and a value that is not a string goes to
 * the address check as it is.
 */
function readRootWallet(value: unknown, label: string): string | undefined {
  if (isAbsent(value)) return undefined;
  const trimmed = typeof value === 'string' ? value.trim() : value;
  return trimmed === '' ? undefined : requireVornAddress(trimmed, label);
}

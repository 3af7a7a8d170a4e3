import {
  checkVornBinding,
  isInVornTree,
  VornApiError,
  VornReferralErrorCode,
  type VornReferralMode,
  type VornReferralProfile,
  type VornWalletSession,
} from '@nembra/vorn-protocol';
import { stringToHex } from 'viem';
import { EngineHolder } from '~/core/Engine/holder';
import type { TextKey } from '~/locales/i18n';
import { getVornPublicConfig } from './public-config';
import {
  createVornWalletSession,
  getVornReferralConfig,
  getVornReferralProfile,
  type SignVornMessage,
} from './referrals';
import {
  getStoredVornRegistrationNetwork,
  storeVornRegistrationNetwork,
  type VornRegistrationNetwork,
} from './registration-network';
import { forgetVornWallet, getStoredVornReferralProfile, storeVornSession, watchForErasure } from './session-storage';

/** The parts of the public and the referral configuration that a registration needs. */
export type VornInviterPolicy = VornRegistrationNetwork & { mode: VornReferralMode; isInvitationRequired: boolean };

export type VornRegistration = {
  wallet: string;
  /** Blank or absent without an inviter. */
  inviter?: string;
  policy: VornInviterPolicy;
  signMessage: SignVornMessage;
};

const REFERRAL_ERROR_CODES: readonly string[] = Object.values(VornReferralErrorCode);
const KEY_BY_ERROR_CODE = new Map<string | undefined, TextKey>([
  [VornReferralErrorCode.InviterRequired, 'choose_password.inviter_wallet_required_help'],
  [VornReferralErrorCode.SelfInvite, 'choose_password.inviter_wallet_self_error'],
  [VornReferralErrorCode.InvalidAddress, 'choose_password.invalid_inviter_wallet'],
  [VornReferralErrorCode.InviterNotPlatformUser, 'vorn_registration.inviter_unavailable'],
  [VornReferralErrorCode.InviterNotEligible, 'vorn_registration.inviter_unavailable'],
]);

export async function getVornInviterPolicy(timeoutMs = 15_000): Promise<VornInviterPolicy> {
  // Abort the requests at the timeout: a browser would queue the next attempt behind a hanging request.
  const [{ chainId, networkProfile, settings }, referrals] = await Promise.all([
    getVornPublicConfig({ timeoutMs }),
    getVornReferralConfig({ timeoutMs }),
  ]);
  if (referrals.chainId !== chainId) throw new VornApiError('The VORN configurations name different chains');
  const isInvitationRequired = settings.invitationRequired || referrals.invitationRequired;
  return { chainId, networkProfile, mode: referrals.mode, isInvitationRequired };
}

/** Signs in with the inviter, and stores the session only if the back end has bound the wallet to that inviter. */
export async function registerVornWallet(registration: VornRegistration): Promise<VornWalletSession> {
  const { policy } = registration;
  const { session, profile } = await signIn(registration);
  checkVornBinding(profile, {
    inviter: registration.inviter?.trim(),
    isInvitationRequired: policy.isInvitationRequired,
  });
  await store(session, profile, policy);
  return session;
}

/** Registers a wallet that already has an inviter, such as an imported one. Resolves to false if it has none. */
export async function recogniseVornWallet(registration: Omit<VornRegistration, 'inviter'>): Promise<boolean> {
  const { wallet, policy, signMessage } = registration;
  // In this mode a sign-in without an inviter binds the wallet to the root, before the user can enter an inviter.
  if (policy.mode === 'OPTIONAL_DEFAULT_ROOT') return false;
  try {
    const { session, profile } = await signIn({ wallet, policy, signMessage });
    if (isInVornTree(profile)) await store(session, profile, policy);
    return isInVornTree(profile);
  } catch (error) {
    if (error instanceof VornApiError && error.errorCode === VornReferralErrorCode.InviterRequired) return false;
    throw error;
  }
}

/**
 * Signs in again after the back end has rejected the wallet's session. A wallet whose binding is gone must register
 * again.
 */
export async function signInVornWalletAgain({ wallet, policy, signMessage }: Omit<VornRegistration, 'inviter'>) {
  const profile = await getStoredVornReferralProfile(wallet, policy.chainId);
  try {
    await registerVornWallet({ wallet, policy, signMessage, inviter: profile?.inviterWallet });
  } catch (error) {
    const isRefused = error instanceof VornApiError && REFERRAL_ERROR_CODES.includes(error.errorCode ?? '');
    if (isRefused) await forgetVornWallet(wallet, policy.chainId);
    throw error;
  }
}

/** The wallet's stored profile on the network of the last registration. */
export async function getRegisteredVornProfile(wallet: string): Promise<VornReferralProfile | undefined> {
  const network = await getStoredVornRegistrationNetwork();
  return network && getStoredVornReferralProfile(wallet, network.chainId);
}

/** Whether a stored profile still satisfies the policy. Without a policy, any stored profile counts. */
export function isVornRegistered(profile: VornReferralProfile | undefined, policy?: VornInviterPolicy): boolean {
  if (!profile || !policy) return Boolean(profile);
  const isSameTree = profile.chainId === policy.chainId && profile.network === policy.networkProfile;
  return isSameTree && (isInVornTree(profile) || !policy.isInvitationRequired);
}

/** Signs without asking the user: pass only messages that `createVornSiweNonce` has checked. */
export const signVornMessage: SignVornMessage = (message, wallet) =>
  EngineHolder.context.KeyringController.signPersonalMessage({ from: wallet, data: stringToHex(message) });

export function getErrorKey(error: unknown): TextKey {
  const code = error instanceof VornApiError ? error.errorCode : undefined;
  return KEY_BY_ERROR_CODE.get(code) ?? 'choose_password.vorn_registration_failed';
}

async function signIn({ wallet, inviter, policy: { chainId, networkProfile }, signMessage }: VornRegistration) {
  const requireNotErased = watchForErasure();
  const session = await createVornWalletSession(wallet, inviter, chainId, signMessage, {}, networkProfile);
  const profile = await getVornReferralProfile(session, {}, networkProfile);
  requireNotErased();
  return { session, profile };
}

// Store the network first: listeners of the session look it up on that network.
async function store(session: VornWalletSession, profile: VornReferralProfile, network: VornRegistrationNetwork) {
  await storeVornRegistrationNetwork(network);
  await storeVornSession(session, profile);
}

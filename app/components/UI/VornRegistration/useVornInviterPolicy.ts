import { isInVornTree, type VornReferralProfile } from '@nembra/vorn-protocol';
import { queryOptions, useQuery } from '@tanstack/react-query';
import { getVornInviterPolicy } from '~/util/vorn';

export const inviterPolicyQuery = queryOptions({
  queryKey: ['vorn', 'inviter-policy'],
  queryFn: () => getVornInviterPolicy(),
});

/** The rules that say whether an inviter is required. */
export function useVornInviterPolicy({ enabled, timeoutMs }: { enabled?: boolean; timeoutMs?: number } = {}) {
  return useQuery({ ...inviterPolicyQuery, queryFn: () => getVornInviterPolicy(timeoutMs), enabled });
}

/**
 * Whether a change of the rules can end the wallet's registration. This affects only wallets registered without an
 * inviter.
 */
export const dependsOnPolicy = (profile?: VornReferralProfile) => profile !== undefined && !isInVornTree(profile);

export type InviterPolicyResult = ReturnType<typeof useVornInviterPolicy>;

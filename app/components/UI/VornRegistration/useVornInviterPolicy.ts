import { isInVornTree, type VornReferralProfile } from '@nembra/vorn-protocol';
import { queryOptions, useQuery } from '@tanstack/react-query';
import { getVornInviterPolicy } from '~/util/vorn';

export const inviterPolicyQuery = queryOptions({
  queryKey: ['vorn', 'inviter-policy'],
  queryFn: () => getVornInviterPolicy(),
});

/** Whether an inviter is needed. */
export function useVornInviterPolicy({ enabled, timeoutMs }: { enabled?: boolean; timeoutMs?: number } = {}) {
  return useQuery({ ...inviterPolicyQuery, queryFn: () => getVornInviterPolicy(timeoutMs), enabled });
}

/** Only a wallet that came in without an inviter can be put out again by a change of the rules. */
export const dependsOnPolicy = (profile?: VornReferralProfile) => profile !== undefined && !isInVornTree(profile);

export type InviterPolicyResult = ReturnType<typeof useVornInviterPolicy>;

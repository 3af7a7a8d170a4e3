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

export type InviterPolicyResult = ReturnType<typeof useVornInviterPolicy>;

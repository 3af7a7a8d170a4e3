import { queryOptions, useQuery } from '@tanstack/react-query';
import { getVornInviterPolicy } from '~/util/vorn';

export const inviterPolicyQuery = queryOptions({ queryKey: ['vorn', 'inviter-policy'], queryFn: getVornInviterPolicy });

/** Whether an inviter is needed. It fails within five seconds. */
export function useVornInviterPolicy({ enabled = true } = {}) {
  return useQuery({ ...inviterPolicyQuery, enabled });
}

export type InviterPolicyResult = ReturnType<typeof useVornInviterPolicy>;

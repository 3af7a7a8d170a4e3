import type { AccountHistory } from '@nembra/activity-formatting';
import { type Hex, toEvmCaipChainId } from '@nembra/primitives';
import { apiClient } from '~/core/apiClient';

const PAGE_SIZE = 50;

/** Loads one page of an account's transactions on the given chains: the newest ones, or those before a cursor. */
export async function fetchAccountHistory({
  address,
  chainIds,
  cursor,
}: {
  address: string | undefined;
  chainIds: readonly string[];
  cursor?: string;
}): Promise<AccountHistory> {
  const accountIds = address ? chainIds.map((chainId) => `${toEvmCaipChainId(chainId as Hex)}:${address}`) : [];
  const { data, pageInfo } = await apiClient.accounts.fetchV4MultiAccountTransactions(
    accountIds,
    { cursor, limit: PAGE_SIZE },
    { retry: false, gcTime: 0 },
  );
  return { transactions: data, cursor: pageInfo.hasNextPage ? pageInfo.endCursor : undefined };
}

import {
  ActiveNetworksSchema,
  BalancesSchema,
  CategorisedBalancesSchema,
  DeFiPositionsSchema,
  SupportedNetworksSchema,
  TransactionsPageSchema,
} from './accountSchemas';
import { BaseApiClient, sorted } from './BaseApiClient';
import { type FetchOptions, GC_TIMES, STALE_TIMES } from './queryOptions';

export type TransactionsPageRequest = { cursor?: string; limit?: number };

/** Accounts are named by their CAIP-10 ids, one for each chain. */
export class AccountsApiClient extends BaseApiClient<'accounts'> {
  fetchV2SupportedNetworks(options?: FetchOptions) {
    const query = {
      schema: SupportedNetworksSchema,
      staleTime: STALE_TIMES.SUPPORTED_NETWORKS,
      gcTime: GC_TIMES.EXTENDED,
    };
    return this.queryClient.fetchQuery(this.describe('v2SupportedNetworks', query, options));
  }

  /** The EVM chains on which each address has ever sent or received. */
  fetchV2ActiveNetworks(addresses: readonly string[], options?: FetchOptions) {
    const query = {
      key: [{ addresses: sorted(addresses) }],
      params: { addresses },
      schema: ActiveNetworksSchema,
      knownAnswer: addresses.length === 0 && { accounts: [] },
      staleTime: STALE_TIMES.ACTIVE_NETWORKS,
      gcTime: GC_TIMES.EXTENDED,
    };
    return this.queryClient.fetchQuery(this.describe('v2ActiveNetworks', query, options));
  }

  /** All balances of the accounts. On a processed network, a missing asset means a balance of zero. */
  getV5MultiAccountBalancesQueryOptions(accountIds: readonly string[], options?: FetchOptions) {
    const query = {
      key: [{ accountIds: sorted(accountIds) }],
      params: { accountIds },
      schema: BalancesSchema,
      staleTime: STALE_TIMES.BALANCES,
      gcTime: GC_TIMES.SHORT,
    };
    return this.describe('v5Balances', query, options);
  }

  fetchV5MultiAccountBalances(accountIds: readonly string[], options?: FetchOptions) {
    const query = this.getV5MultiAccountBalancesQueryOptions(accountIds, options);
    // Bypass the cache for fresh data: it would join a running request, which can be older than the caller's payment.
    return options?.staleTime === 0 ? query.queryFn({}) : this.queryClient.fetchQuery(query);
  }

  /** Like `fetchV5MultiAccountBalances`, with the newer version of the service. */
  fetchV6MultiAccountBalances(accountIds: readonly string[], options?: FetchOptions) {
    const query = this.describe(
      'v6Balances',
      {
        key: [{ accountIds: sorted(accountIds) }],
        params: { accountIds },
        schema: CategorisedBalancesSchema,
        staleTime: STALE_TIMES.BALANCES,
        gcTime: GC_TIMES.SHORT,
      },
      options,
    );
    return options?.staleTime === 0 ? query.queryFn({}) : this.queryClient.fetchQuery(query);
  }

  /**
   * Not cached, because the service can still be processing. The account ids contain no chain; `networks` names the
   * chains.
   */
  fetchDeFiPositions(params: { accountIds: readonly string[]; networks: readonly string[]; vsCurrency: string }) {
    const query = { params, schema: DeFiPositionsSchema, staleTime: 0, gcTime: GC_TIMES.SHORT };
    return this.describe('deFiPositions', query, undefined).queryFn({});
  }

  /** DeFi positions in dollars, from the first version of the service. */
  fetchDeFiPositionsOfAccount(address: string) {
    const query = { pathValues: [address], schema: DeFiPositionsSchema, staleTime: 0, gcTime: GC_TIMES.SHORT };
    return this.describe('deFiPositionsOfAccount', query, undefined).queryFn({});
  }

  /** The accounts' transactions, the newest first. `pageInfo.endCursor` is the cursor of the next page. */
  getV4MultiAccountTransactionsQueryOptions(
    accountIds: readonly string[],
    { cursor, limit }: TransactionsPageRequest = {},
    options?: FetchOptions,
  ) {
    const query = {
      key: [{ accountIds: sorted(accountIds), cursor, limit }],
      params: { accountIds, cursor, limit },
      schema: TransactionsPageSchema,
      knownAnswer: accountIds.length === 0 && { data: [], pageInfo: { hasNextPage: false }, unprocessedNetworks: [] },
      staleTime: STALE_TIMES.TRANSACTIONS,
      gcTime: GC_TIMES.SHORT,
    };
    return this.describe('v4Transactions', query, options);
  }

  fetchV4MultiAccountTransactions(
    accountIds: readonly string[],
    page?: TransactionsPageRequest,
    options?: FetchOptions,
  ) {
    return this.queryClient.fetchQuery(this.getV4MultiAccountTransactionsQueryOptions(accountIds, page, options));
  }
}

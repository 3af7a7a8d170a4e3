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

  /** All that the accounts hold. What is not listed on a processed network, they do not have. */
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
    // The cache would join a request that is under way, and may have left before the payment that the caller knows of.
    return options?.staleTime === 0 ? query.queryFn({}) : this.queryClient.fetchQuery(query);
  }

  /** The same in the newer version of the service. */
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

  /** Never from the cache: the service may be about to know more. The account ids name no chain, the networks do. */
  fetchDeFiPositions(params: { accountIds: readonly string[]; networks: readonly string[]; vsCurrency: string }) {
    const query = { params, schema: DeFiPositionsSchema, staleTime: 0, gcTime: GC_TIMES.SHORT };
    return this.describe('deFiPositions', query, undefined).queryFn({});
  }

  /** In dollars, as the first version of the service tells them. */
  fetchDeFiPositionsOfAccount(address: string) {
    const query = { pathValues: [address], schema: DeFiPositionsSchema, staleTime: 0, gcTime: GC_TIMES.SHORT };
    return this.describe('deFiPositionsOfAccount', query, undefined).queryFn({});
  }

  /** What the accounts sent and received, the newest first. `pageInfo.endCursor` leads to the older ones. */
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

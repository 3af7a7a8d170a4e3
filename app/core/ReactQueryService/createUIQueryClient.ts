import { QueryClient, type QueryFunctionContext } from '@tanstack/query-core';

export type ActionCaller = { call(action: string, ...args: unknown[]): unknown };

/**
 * Creates the client behind the screens' `useQuery` and `useInfiniteQuery`. A query without its own function calls an
 * action of a data service, `['<Service>:<method>', ...arguments]`; the page's cursor is added as the last argument.
 */
export function createUIQueryClient(dataServices: readonly string[], messenger: ActionCaller): QueryClient {
  async function askService({ queryKey: [action, ...args], pageParam }: QueryFunctionContext): Promise<unknown> {
    if (typeof action !== 'string' || !dataServices.some((service) => action.startsWith(`${service}:`))) {
      throw new Error(`No data service answers the query ${String(action)}`);
    }
    return messenger.call(action, ...args, ...(pageParam === undefined ? [] : [pageParam]));
  }

  return new QueryClient({
    defaultOptions: {
      // The services retry by themselves. Without "always", a query would wait instead of failing while the phone
      // seems offline.
      queries: {
        queryFn: askService,
        staleTime: 0,
        retry: false,
        networkMode: 'always',
        // When the user comes back, only the polling queries are fetched again. The others are fetched when their
        // screen needs them.
        refetchOnWindowFocus: ({ observers }) => observers.some(({ options }) => options.refetchInterval),
      },
      mutations: { networkMode: 'always' },
    },
  });
}

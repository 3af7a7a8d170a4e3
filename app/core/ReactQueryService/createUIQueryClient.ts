import { QueryClient, type QueryFunctionContext } from '@tanstack/query-core';

export type ActionCaller = { call(action: string, ...args: unknown[]): unknown };

/**
 * The client behind the screens' `useQuery` and `useInfiniteQuery`. A query without a function of its own is an action
 * of a data service, `['<Service>:<method>', ...arguments]`; a page's cursor follows the arguments.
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
      // Services retry by themselves. Without "always" a query would wait, not fail, while the phone seems offline.
      queries: {
        queryFn: askService,
        staleTime: 0,
        retry: false,
        networkMode: 'always',
        // What rested while the user was away is asked for when they are back; the rest when its screen wants it.
        refetchOnWindowFocus: ({ observers }) => observers.some(({ options }) => options.refetchInterval),
      },
      mutations: { networkMode: 'always' },
    },
  });
}

import { type InvalidateQueryFilters, QueryClient, type QueryClientConfig } from '@tanstack/query-core';
import { type FetchFunction, fetchJson, type RequestOptions, sendRequest } from './http';
import type { AnyMessenger } from './Messenger';
import { createServicePolicy, type ServicePolicy, type ServicePolicyOptions } from './servicePolicy';

export type DataServiceInvalidateQueriesAction<Name extends string> = {
  type: `${Name}:invalidateQueries`;
  handler: (filters?: InvalidateQueryFilters) => Promise<void>;
};

export type BaseDataServiceOptions<Name extends string, ServiceMessenger> = {
  name: Name;
  messenger: ServiceMessenger;
  /** The base URL for paths that begin with "/". */
  baseUrl?: string;
  fetchFunction?: FetchFunction;
  queryClientConfig?: QueryClientConfig;
  policyOptions?: ServicePolicyOptions;
};

export type DataServiceQuery<Name extends string, Data> = {
  queryKey: readonly [`${Name}:${string}`, ...unknown[]];
  queryFn: () => Promise<Data>;
  /** The age in milliseconds up to which a cached response is reused; 0 sends a request every time. */
  staleTime?: number;
  /** How long an unused response stays in the cache, in milliseconds. */
  gcTime?: number;
};

const DEFAULT_STALE_TIME_MS = 30_000;

/**
 * The base class of services that read from a back end, with a cache by query key, retries, a circuit breaker and
 * time limits. The action "<name>:invalidateQueries" clears the cache.
 */
export class BaseDataService<Name extends string, ServiceMessenger extends AnyMessenger = AnyMessenger> {
  readonly name: Name;
  protected readonly messenger: ServiceMessenger;
  protected readonly policy: ServicePolicy;
  readonly #queryClient: QueryClient;
  readonly #baseUrl: string;
  readonly #fetchFunction: FetchFunction | undefined;

  constructor({
    name,
    messenger,
    baseUrl = '',
    fetchFunction,
    queryClientConfig = {},
    policyOptions,
  }: BaseDataServiceOptions<Name, ServiceMessenger>) {
    this.name = name;
    this.messenger = messenger;
    this.policy = createServicePolicy(policyOptions);
    this.#baseUrl = baseUrl;
    this.#fetchFunction = fetchFunction;
    const { queries } = queryClientConfig.defaultOptions ?? {};
    this.#queryClient = new QueryClient({
      ...queryClientConfig,
      defaultOptions: {
        ...queryClientConfig.defaultOptions,
        // The policy does the retries. Without "always", a query waits for ever while the phone believes that it is
        // offline.
        queries: { staleTime: DEFAULT_STALE_TIME_MS, retry: false, networkMode: 'always', ...queries },
      },
    });
    messenger.registerActionHandler(`${name}:invalidateQueries`, (filters?: InvalidateQueryFilters) =>
      this.invalidateQueries(filters),
    );
  }

  /** Marks the matching cached responses, or all, as stale. */
  invalidateQueries(filters?: InvalidateQueryFilters): Promise<void> {
    return this.#queryClient.invalidateQueries(filters);
  }

  destroy(): void {
    this.messenger.unsubscribeAll();
    this.#queryClient.clear();
  }

  /**
   * Returns the cached response while it is fresh, else sends a request. Concurrent calls with one key share a
   * request.
   */
  protected async fetchQuery<Data>({ queryFn, ...options }: DataServiceQuery<Name, Data>): Promise<Data> {
    // Wrapped in an object, because the cache treats `undefined` as an error.
    const { data } = await this.#queryClient.fetchQuery({
      ...options,
      queryFn: async () => ({ data: await this.policy.execute(queryFn) }),
    });
    return data;
  }

  /** Like `fetchQuery`, for one page of a list; each page is cached separately. */
  protected fetchInfiniteQuery<Data, PageParam>(
    {
      queryKey,
      queryFn,
      ...options
    }: Omit<DataServiceQuery<Name, Data>, 'queryFn'> & {
      queryFn: (context: { pageParam: PageParam | undefined }) => Promise<Data>;
    },
    pageParam?: PageParam,
  ): Promise<Data> {
    return this.fetchQuery({
      ...options,
      queryKey: [...queryKey, { pageParam: pageParam ?? null }],
      queryFn: () => queryFn({ pageParam }),
    });
  }

  /** Requests JSON. It is `unknown` until a schema has checked it. */
  protected getJson(pathOrUrl: string, options?: RequestOptions): Promise<unknown> {
    return fetchJson(this.#urlOf(pathOrUrl), { fetchFunction: this.#fetchFunction, ...options });
  }

  /** Sends a request and ignores the response's body. */
  protected send(pathOrUrl: string, options?: RequestOptions): Promise<void> {
    return sendRequest(this.#urlOf(pathOrUrl), { fetchFunction: this.#fetchFunction, ...options });
  }

  #urlOf(pathOrUrl: string): string {
    return pathOrUrl.startsWith('/') ? `${this.#baseUrl}${pathOrUrl}` : pathOrUrl;
  }
}

/*
 * Gives the API clients a common way to request, check and cache answers. A client's method passes
 * a `Query` to `describe`, which returns options for the query client without sending anything.
 * When `queryFn` runs, it fills in the path, sends the request through `fetch` and validates the
 * answer. Callers can also run `queryFn` themselves to go round the cache.
 */
import { type FetchFunction, fetchJson } from '@nembra/controller-host';
import type { QueryClient } from '@tanstack/query-core';
import { type GenericSchema, safeParse } from 'valibot';
import { API_PATHS, fillPath } from './paths';
import { type FetchOptions, getQueryOptionsOverrides, type QueryDescription } from './queryOptions';

export type ApiUrls = { ACCOUNTS: string; PRICES: string; TOKEN: string };

export type ApiPlatformClientOptions = {
  clientProduct: string;
  clientVersion: string;
  apiUrls: ApiUrls;
  getBearerToken?(): Promise<string | undefined>;
  fetchFunction?: FetchFunction;
};

type Group = keyof typeof API_PATHS;
type Params = Record<string, string | number | boolean | readonly (string | number)[] | undefined>;

/**
 * Path values and parameters don't enter the query key by themselves. For a cached query, `key`
 * must hold whatever changes the answer, such as the cursor of a page, or different requests would
 * share one cache entry.
 */
type Query<Data> = {
  /** The query key's parts after the group and the key word. */
  key?: unknown[];
  pathValues?: (string | number)[];
  params?: Params;
  schema: GenericSchema<unknown, Data>;
  /** An answer that makes the request unnecessary. */
  knownAnswer?: NoInfer<Data> | false;
  staleTime: number;
  gcTime: number;
};

/**
 * Each group in `API_PATHS` needs an entry here, since `describe` finds its base URL through it.
 */
const BASE_URL_NAMES = { accounts: 'ACCOUNTS', prices: 'PRICES', token: 'TOKEN' } as const;
const TIMEOUT_MS = 10_000;

export class BaseApiClient<Name extends Group> {
  readonly #group: Name;
  readonly #options: ApiPlatformClientOptions;
  protected readonly queryClient: QueryClient;

  constructor(group: Name, options: ApiPlatformClientOptions, queryClient: QueryClient) {
    this.#group = group;
    this.#options = options;
    this.queryClient = queryClient;
  }

  /** Makes one request. Lists are joined by commas, parameters without a value are left out. */
  async fetch(baseUrl: string, path: string, { signal, params = {} }: { signal?: AbortSignal; params?: Params } = {}) {
    const { clientProduct, clientVersion, getBearerToken, fetchFunction } = this.#options;
    // If the token can't be had, the request goes out without the authorization header instead of
    // failing.
    const token = await getBearerToken?.().catch(() => undefined);
    // Only `undefined` is left out; `0` and `false` are sent. The list `[1, 137]` becomes
    // `1%2C137`. Names aren't encoded, so they must be fit for a URL as they are.
    const query = Object.entries(params)
      .filter(([, value]) => value !== undefined)
      .map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`)
      .join('&');
    const headers = {
      'x-client-product': clientProduct,
      'x-client-version': clientVersion,
      ...(token && { authorization: `Bearer ${token}` }),
    };
    return fetchJson(`${baseUrl}${path}${query && `?${query}`}`, {
      signal,
      headers,
      fetchFunction,
      timeoutMs: TIMEOUT_MS,
    });
  }

  protected describe<Data>(
    keyWord: keyof (typeof API_PATHS)[Name] & string,
    { key = [], pathValues = [], params, schema, knownAnswer, staleTime, gcTime }: Query<Data>,
    options: FetchOptions | undefined,
  ): QueryDescription<Data> {
    const baseUrl = this.#options.apiUrls[BASE_URL_NAMES[this.#group]];
    return {
      queryKey: [this.#group, keyWord, ...key],
      // A direct call with `{}` has no signal, so nothing but the timeout ends that request early.
      queryFn: async ({ signal }) => {
        // Callers write `list.length === 0 && answer`, so `false` means that the request is
        // needed.
        if (knownAnswer) return knownAnswer;
        const path = fillPath(String(API_PATHS[this.#group][keyWord]), pathValues);
        const answer = safeParse(schema, await this.fetch(baseUrl, path, { signal, params }));
        // Leave the schema issues out of the message: they quote the answer, addresses included.
        if (!answer.success) throw new Error(`The ${this.#group} service gave an unusable answer to ${keyWord}`);
        return answer.output;
      },
      ...getQueryOptionsOverrides(options),
      staleTime: options?.staleTime ?? staleTime,
      gcTime: options?.gcTime ?? gcTime,
    };
  }
}

/** Sorts a list for a query key, so that the order doesn't matter. */
export function sorted<Item extends string | number>(items: readonly Item[]): Item[] {
  // Copy first, because `sort` changes its array. Numbers are compared as text, so `[10, 9, 1]`
  // becomes `[1, 10, 9]`, which is enough for a key. Duplicates stay and give a different key.
  return [...items].sort();
}

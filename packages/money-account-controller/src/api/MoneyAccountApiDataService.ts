/*
 * Asks the Money Account API for positions, interest, history and vault rates, and caches the
 * answers. Each public method normalises its arguments, builds a cache key from them and hands a
 * description of the request to `#ask`, which runs when the cache has no fresh answer. There the
 * bearer token is fetched, the URL is put together and the answer is checked against a schema
 * before it reaches the cache. Failed requests and malformed answers get separate error classes,
 * because the retry filter treats them differently.
 */
import {
  BaseDataService,
  createProjectLogger,
  type FetchFunction,
  HttpError,
  type ServicePolicyOptions,
} from '@nembra/controller-host';
import type { QueryClientConfig } from '@tanstack/query-core';
import * as v from 'valibot';
import { type DataFetchTracer, traceNetworkRequest } from '../trace';
import type {
  MoneyAccountApiDataServiceMessenger,
  MoneyAccountApiDataServiceMethods,
  MoneyHistoryPage,
  MoneyInterest,
  MoneyPositions,
  MoneyRateHistory,
} from '../types';
import { InterestSchema, MoneyHistoryPageSchema, PositionsSchema, RateHistorySchema } from './schemas';

const serviceName = 'MoneyAccountApiDataService';
const log = createProjectLogger('money-account-api-data-service');

/**
 * The constant and the type share a name, so `Env.PRD` works as a value and `Env` as the union of
 * 'dev', 'uat' and 'prd'.
 */
export const Env = { DEV: 'dev', UAT: 'uat', PRD: 'prd' } as const;
export type Env = (typeof Env)[keyof typeof Env];

export const DEFAULT_STALE_TIME_MS = 30_000;
/**
 * Five minutes, ten times as long as the stale time of the other queries in this class.
 */
export const RATE_HISTORY_STALE_TIME_MS = 300_000;

const TRACES = {
  POSITIONS_API: 'Money Positions API',
  INTEREST_API: 'Money Interest API',
  HISTORY_API: 'Money History API',
  RATE_HISTORY_API: 'Money Rate History API',
} as const;

/**
 * A class of its own lets the retry filter recognise a malformed answer with `instanceof`.
 */
export class MoneyAccountApiResponseValidationError extends Error {
  override readonly name = 'MoneyAccountApiResponseValidationError';

  constructor(message = 'MoneyAccountApiDataService: malformed response received from Money Account API') {
    super(message);
  }
}

type Options = {
  messenger: MoneyAccountApiDataServiceMessenger;
  env?: Env;
  /** The API's URL in each environment. */
  urls: Readonly<Record<Env, string>>;
  queryClientConfig?: QueryClientConfig;
  policyOptions?: ServicePolicyOptions;
  trace?: DataFetchTracer;
  fetchFunction?: FetchFunction;
};

/**
 * Describes one request for `#ask`. `kind` appears in the error messages, `query` may hold
 * undefined or empty values, which are left out of the URL, and the output type of `schema` is
 * what the caller receives.
 */
type Question<Data> = {
  kind: 'positions' | 'interest' | 'history' | 'rate-history';
  path: string;
  query?: Record<string, string | number | undefined>;
  schema: v.GenericSchema<unknown, Data>;
  trace: { name: string; data: { operation: string } };
};

/** Reads the back end's data on money accounts. */
export class MoneyAccountApiDataService
  extends BaseDataService<typeof serviceName, MoneyAccountApiDataServiceMessenger>
  implements MoneyAccountApiDataServiceMethods
{
  readonly #trace: DataFetchTracer;

  constructor({
    env = Env.PRD,
    messenger,
    policyOptions,
    queryClientConfig,
    trace = (_, callback) => callback(),
    urls,
    fetchFunction,
  }: Options) {
    const baseUrl = urls[env];
    super({
      name: serviceName,
      messenger,
      baseUrl,
      fetchFunction,
      queryClientConfig,
      policyOptions: {
        // A malformed answer or a 403 would most likely come back the same, so neither is retried,
        // while a status such as 500 may be. The caller's `policyOptions` are spread afterwards,
        // so a filter given there replaces this one entirely.
        retryFilterPolicy: (error) =>
          !(error instanceof MoneyAccountApiResponseValidationError) &&
          !(error instanceof HttpError && error.httpStatus === 403),
        ...policyOptions,
      },
    });
    this.#trace = trace;
    messenger.registerMethodActionHandlers(this, [
      'fetchPositions',
      'fetchInterest',
      'fetchHistory',
      'fetchRateHistory',
    ]);
    log('Initialized', { env, baseUrl });
  }

  fetchPositions(address: string): Promise<MoneyPositions> {
    // Lower case lets a checksummed address and its plain spelling share one cache entry and one
    // URL.
    const account = address.toLowerCase();
    return this.fetchQuery({
      queryKey: [`${serviceName}:fetchPositions`, account],
      staleTime: DEFAULT_STALE_TIME_MS,
      queryFn: () =>
        this.#ask({
          kind: 'positions',
          path: `/v1/positions/${encodeURIComponent(account)}`,
          schema: PositionsSchema,
          trace: { name: TRACES.POSITIONS_API, data: { operation: 'fetchPositions' } },
        }),
    });
  }

  fetchInterest(
    address: string,
    { chainId, vaultAddress, window }: Parameters<MoneyAccountApiDataServiceMethods['fetchInterest']>[1],
  ): Promise<MoneyInterest> {
    const [account, vault] = [address.toLowerCase(), vaultAddress.toLowerCase()];
    // Everything that changes the request must be in the key, or the interest for one vault or
    // window would be served for another. The chain id is appended only when given, so a call
    // without it has a shorter key.
    return this.fetchQuery({
      queryKey: [`${serviceName}:fetchInterest`, account, vault, window, ...(chainId === undefined ? [] : [chainId])],
      staleTime: DEFAULT_STALE_TIME_MS,
      queryFn: () =>
        this.#ask({
          kind: 'interest',
          path: `/v1/positions/${encodeURIComponent(account)}/interest`,
          query: { vault_address: vault, window, chain_id: chainId },
          schema: InterestSchema,
          trace: { name: TRACES.INTEREST_API, data: { operation: 'fetchInterest' } },
        }),
    });
  }

  fetchHistory(
    address: string,
    { chainId, cursor, limit, vaultAddress }: Parameters<MoneyAccountApiDataServiceMethods['fetchHistory']>[1] = {},
  ): Promise<MoneyHistoryPage> {
    const [account, vault] = [address.toLowerCase(), vaultAddress?.toLowerCase()];
    // Absent filters become null, which keeps the positions in the key fixed: with only a limit of
    // 20 the key ends in null, null, 20. The cursor is not part of the key but a separate
    // argument, since it selects a page of the same history and not another history.
    return this.fetchInfiniteQuery(
      {
        queryKey: [`${serviceName}:fetchHistory`, account, vault ?? null, chainId ?? null, limit ?? null],
        staleTime: DEFAULT_STALE_TIME_MS,
        queryFn: ({ pageParam }) =>
          this.#ask({
            kind: 'history',
            path: `/v1/positions/${encodeURIComponent(account)}/history`,
            query: { vault_address: vault, chain_id: chainId, cursor: pageParam, limit },
            schema: MoneyHistoryPageSchema,
            trace: { name: TRACES.HISTORY_API, data: { operation: 'fetchHistory' } },
          }),
      },
      cursor,
    );
  }

  fetchRateHistory(
    vaultAddress: string,
    { chainId, from, to }: Parameters<MoneyAccountApiDataServiceMethods['fetchRateHistory']>[1] = {},
  ): Promise<MoneyRateHistory> {
    const vault = vaultAddress.toLowerCase();
    // `||` turns an empty `from` or `to` into null as well. `#ask` leaves empty values out of the
    // URL, so an empty and an absent bound make the same request and share one cache entry.
    return this.fetchQuery({
      queryKey: [`${serviceName}:fetchRateHistory`, vault, chainId ?? null, from || null, to || null],
      staleTime: RATE_HISTORY_STALE_TIME_MS,
      queryFn: () =>
        this.#ask({
          kind: 'rate-history',
          path: `/v1/vaults/${encodeURIComponent(vault)}/rate-history`,
          query: { chain_id: chainId, from, to },
          schema: RateHistorySchema,
          trace: { name: TRACES.RATE_HISTORY_API, data: { operation: 'fetchRateHistory' } },
        }),
    });
  }

  /**
   * Carries out one request inside a trace. Each failure rejects the promise, so the query does
   * not store an unchecked answer.
   */
  #ask<Data>({ kind, path, query = {}, schema, trace }: Question<Data>): Promise<Data> {
    return traceNetworkRequest({ log, trace: this.#trace }, trace, async () => {
      // Requested anew for each attempt and not kept in a field, so a retry uses whatever token is
      // current by then.
      const token = await this.messenger.call('AuthenticationController:getBearerToken');
      // Only undefined and empty values are dropped, so 0 would be sent. For example, an undefined
      // `vault_address`, the cursor 'a b' and the limit 20 give `cursor=a%20b&limit=20`. The names
      // are not encoded, since they are literals in this class.
      const pairs = Object.entries(query).flatMap(([name, value]) =>
        value === undefined || value === '' ? [] : `${name}=${encodeURIComponent(value)}`,
      );
      const headers = { Authorization: `Bearer ${token}` };
      const answer = await this.getJson(pairs.length > 0 ? `${path}?${pairs.join('&')}` : path, { headers }).catch(
        (error) => {
          // Errors without an HTTP status pass through unchanged. The others keep their status in
          // the new error, because the retry filter must still be able to recognise a 403.
          if (!(error instanceof HttpError)) throw error;
          const { httpStatus } = error;
          throw new HttpError(httpStatus, `Money Account API ${kind} request failed with status '${httpStatus}'`);
        },
      );
      const parsed = v.safeParse(schema, answer);
      // Returns the parsed output and not the raw answer, since a schema may convert values or
      // leave out entries.
      if (parsed.success) return parsed.output;
      const [{ message }] = parsed.issues;
      throw new MoneyAccountApiResponseValidationError(`Malformed response from ${kind} endpoint: ${message}`);
    });
  }
}

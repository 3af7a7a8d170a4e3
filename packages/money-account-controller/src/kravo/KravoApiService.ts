/*
 * Sends requests with a bearer token to the KRAVO service and checks the answers against schemas.
 * The public methods wrap `#ask` in a query: reads are keyed by what they ask for, `#post` keeps
 * no result for later, and `#postOnce` also hides failures from the retry policy and invalidates
 * the service's queries afterwards. The base URL is looked up for each request, so the service can
 * be constructed before the URL is known.
 */
import {
  BaseDataService,
  type FetchFunction,
  HttpError,
  type RequestOptions,
  type ServicePolicyOptions,
} from '@nembra/controller-host';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';
import type { QueryClientConfig } from '@tanstack/query-core';
import * as v from 'valibot';
import type { KravoApiServiceMessenger, KravoApiServiceMethods } from '../types';
import {
  AddressesSchema,
  IntentsSchema,
  ServiceDetailsSchema,
  StatusSchema,
  UpgradesSchema,
  VerificationSchema,
  WithdrawalSchema,
} from './schemas';

const serviceName = 'KravoApiService';

/**
 * Has a class of its own so that the retry filter can recognise it.
 */
class KravoNotConfiguredError extends Error {
  override readonly name = 'KravoNotConfiguredError';

  constructor() {
    super('The service that upgrades money accounts is not configured');
  }
}

type Options = {
  messenger: KravoApiServiceMessenger;
  /** A function is called for each request, since the URL may be known only later. */
  baseUrl: string | (() => string | undefined);
  queryClientConfig?: QueryClientConfig;
  policyOptions?: ServicePolicyOptions;
  fetchFunction?: FetchFunction;
};

type Question<Data> = {
  path: string;
  schema: v.GenericSchema<unknown, Data>;
  /**
   * Undefined makes the request a GET; with any other value it is a POST.
   */
  body?: unknown;
  /** The request's name in error messages. */
  request?: string;
  /**
   * Set when the caller has already fetched the token; otherwise `#ask` gets one itself.
   */
  token?: string;
};

/**
 * Stores which addresses belong to a user, upgrades money accounts, and makes the transactions that they have
 * authorised.
 */
export class KravoApiService
  extends BaseDataService<typeof serviceName, KravoApiServiceMessenger>
  implements KravoApiServiceMethods
{
  readonly #getBaseUrl: () => string | undefined;

  constructor({ baseUrl, messenger, policyOptions, queryClientConfig, fetchFunction }: Options) {
    super({
      name: serviceName,
      messenger,
      fetchFunction,
      queryClientConfig,
      policyOptions: {
        // Retries only failures that may pass, such as a 503, a 429 or a lost connection. A 404, a
        // missing configuration or an answer that fails its schema is reported at once.
        // `policyOptions` is spread afterwards, so a filter given there replaces this one.
        retryFilterPolicy: (error) =>
          !(error instanceof KravoNotConfiguredError || error instanceof v.ValiError) &&
          !(error instanceof HttpError && error.httpStatus < 500 && error.httpStatus !== 429),
        ...policyOptions,
      },
    });
    this.#getBaseUrl = typeof baseUrl === 'string' ? () => baseUrl : baseUrl;
    messenger.registerMethodActionHandlers(this, [
      'associateAddress',
      'getAssociatedAddresses',
      'createUpgrade',
      'getUpgrades',
      'verifyDelegation',
      'createIntents',
      'getIntentsByAddress',
      'createWithdrawal',
      'getServiceDetails',
    ]);
  }

  associateAddress(body: Parameters<KravoApiServiceMethods['associateAddress']>[0]) {
    return this.#post('associateAddress', { path: '/v1/auth/address', body, schema: StatusSchema });
  }

  async getAssociatedAddresses() {
    // The response depends on the token, but the token itself must not be part of a cache key.
    const token = await this.messenger.call('AuthenticationController:getBearerToken');
    // The key contains the token's SHA-256, so the answers for different tokens are kept apart.
    return this.fetchQuery({
      queryKey: [`${serviceName}:getAssociatedAddresses`, bytesToHex(sha256(utf8ToBytes(token)))],
      staleTime: 0,
      gcTime: 0,
      // Passes on the token that was hashed for the key. If `#ask` fetched its own, a change of
      // user in between could put one user's addresses under another's key.
      queryFn: () => this.#ask({ path: '/v1/auth/address', schema: AddressesSchema, token }),
    });
  }

  createUpgrade(body: Parameters<KravoApiServiceMethods['createUpgrade']>[0]) {
    return this.#postOnce('createUpgrade', { path: '/v1/account-upgrade', body, schema: StatusSchema });
  }

  getUpgrades(address: string) {
    return this.fetchQuery({
      queryKey: [`${serviceName}:getUpgrades`, address],
      // Without `request`, the message of a failed request would contain the path, and with it the
      // account's address.
      queryFn: () =>
        this.#ask({ path: `/v1/account-upgrade/${address}`, schema: UpgradesSchema, request: 'Get upgrades request' }),
    });
  }

  verifyDelegation(body: Parameters<KravoApiServiceMethods['verifyDelegation']>[0]) {
    return this.#post('verifyDelegation', { path: '/v1/intent/verify-delegation', body, schema: VerificationSchema });
  }

  createIntents(body: Parameters<KravoApiServiceMethods['createIntents']>[0]) {
    return this.#postOnce('createIntents', { path: '/v1/intent', body, schema: IntentsSchema });
  }

  getIntentsByAddress(address: string) {
    return this.fetchQuery({
      queryKey: [`${serviceName}:getIntentsByAddress`, address],
      queryFn: () =>
        this.#ask({ path: `/v1/intent/account/${address}`, schema: IntentsSchema, request: 'Get intents request' }),
    });
  }

  createWithdrawal(body: Parameters<KravoApiServiceMethods['createWithdrawal']>[0]) {
    return this.#postOnce('createWithdrawal', { path: '/v1/withdrawal', body, schema: WithdrawalSchema });
  }

  /**
   * The ids are joined before they are encoded: '0x1' and '0x8f' give `chainId=0x1%2C0x8f`. The
   * key keeps their order, so the same ids in another order are a separate query.
   */
  getServiceDetails(chainIds: readonly string[]) {
    return this.fetchQuery({
      queryKey: [`${serviceName}:getServiceDetails`, chainIds],
      queryFn: () =>
        this.#ask({
          path: `/v1/kravo?chainId=${encodeURIComponent(chainIds.join(','))}`,
          schema: ServiceDetailsSchema,
          request: 'GET /v1/kravo',
        }),
    });
  }

  #post<Data>(method: string, question: Question<Data>): Promise<Data> {
    // The body is part of the key, so requests with different bodies do not share a result.
    const queryKey = [`${serviceName}:${method}`, question.body] as const;
    return this.fetchQuery({ queryKey, staleTime: 0, gcTime: 0, queryFn: () => this.#ask(question) });
  }

  /**
   * Sends a POST request without retries: if only the response was lost, a retry would create a second withdrawal,
   * intent or upgrade.
   */
  async #postOnce<Data>(method: string, question: Question<Data>): Promise<Data> {
    // A failure is turned into a value here, so the query itself succeeds and the retry policy has
    // nothing to repeat. This covers every error of `#ask`, including an answer that fails its
    // schema after the service has already acted.
    const outcome = await this.fetchQuery<{ data: Data } | { error: unknown }>({
      queryKey: [`${serviceName}:${method}`, question.body],
      staleTime: 0,
      gcTime: 0,
      queryFn: () =>
        this.#ask(question).then(
          (data) => ({ data }),
          (error) => ({ error }),
        ),
    });
    // Whatever the outcome, something may have been created, so the next read must not use the cache.
    await this.invalidateQueries();
    // `in` looks for the key and not its value, so even a rejection with undefined is thrown
    // again.
    if ('error' in outcome) throw outcome.error;
    return outcome.data;
  }

  async #ask<Data>({ body, path, request, schema, token }: Question<Data>): Promise<Data> {
    // Comes before the token, so a service without a URL fails without asking for one.
    const baseUrl = this.#getBaseUrl();
    if (!baseUrl) throw new KravoNotConfiguredError();
    const bearer = token ?? (await this.messenger.call('AuthenticationController:getBearerToken'));
    const method = body === undefined ? 'GET' : 'POST';
    const options: RequestOptions = {
      method,
      headers: { Authorization: `Bearer ${bearer}`, ...(body !== undefined && { 'Content-Type': 'application/json' }) },
      ...(body !== undefined && { body: JSON.stringify(body) }),
    };
    // One trailing slash is removed from the base URL because each path starts with its own. Only
    // HTTP errors are reworded, for example to "Get intents request failed with status '404'". The
    // new error keeps the status, which the retry filter and callers that look for a 409 depend
    // on.
    const answer = await this.getJson(`${baseUrl.replace(/\/$/, '')}${path}`, options).catch((error) => {
      if (!(error instanceof HttpError)) throw error;
      const { httpStatus } = error;
      throw new HttpError(httpStatus, `${request ?? `${method} ${path}`} failed with status '${httpStatus}'`);
    });
    // Throws a `ValiError` if the answer does not fit, which the retry filter treats as final.
    return v.parse(schema, answer);
  }
}

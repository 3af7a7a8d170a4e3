/*
 * Requests flags over HTTP and passes them on only if they form a record. The URL is fixed at
 * construction, the request runs under a service policy, and a failed request or a malformed
 * answer rejects the promise.
 */
import { createServicePolicy, type FetchFunction, fetchJson } from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';
import * as v from 'valibot';
import type { ClientType, DistributionType, EnvironmentType } from './enums';
import type { FeatureFlags } from './types';

export type ClientConfigApiServiceOptions = {
  url: string;
  fetch: FetchFunction;
  config: { client: ClientType; distribution: DistributionType; environment: EnvironmentType };
};

/**
 * A list is an object too, so it is refused before the record check, which could take its indexes
 * for flag names.
 */
const FlagsSchema = v.pipe(
  v.unknown(),
  v.check((answer) => !Array.isArray(answer), 'A list is no record of flags'),
  v.record(
    v.string(),
    v.custom<Json>((value) => value !== undefined),
  ),
);

/** Requests the flags for one client, distribution and environment. */
export class ClientConfigApiService {
  readonly #url: string;
  readonly #fetch: FetchFunction;
  readonly #policy = createServicePolicy();

  constructor({ url, fetch, config }: ClientConfigApiServiceOptions) {
    // The "?" is appended here, so the given URL must not have a query of its own.
    this.#url = `${url}?${new URLSearchParams(config)}`;
    this.#fetch = fetch;
  }

  async fetchRemoteFeatureFlags(): Promise<FeatureFlags> {
    const answer = await this.#policy.execute(() => fetchJson(this.#url, { fetchFunction: this.#fetch }));
    // Parsing happens outside the policy, which therefore does not see a malformed answer as a
    // failure.
    return v.parse(FlagsSchema, answer);
  }
}

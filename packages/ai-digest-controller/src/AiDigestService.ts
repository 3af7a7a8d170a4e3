/*
 * Reads reports and news from the digest service and checks them against the schemas before
 * handing them on. Both public methods go through `#read`, which creates one request policy at the
 * first call and uses it for all later ones.
 */
import {
  createServicePolicy,
  type FetchFunction,
  fetchJson,
  HttpError,
  type ServicePolicyOptions,
} from '@nembra/controller-host';
import * as v from 'valibot';
import { type MarketInsightsReport, MarketInsightsReportSchema, type TrendItem, TrendsSchema } from './schemas';

const TIMEOUT_MS = 15_000;

export type AiDigestServiceOptions = {
  baseUrl: string;
  fetchFunction?: FetchFunction;
  policyOptions?: ServicePolicyOptions;
};

/** The client of the service for generated market news and reports. */
export class AiDigestService {
  readonly #options: AiDigestServiceOptions;
  #policy?: ReturnType<typeof createServicePolicy>;

  constructor(options: AiDigestServiceOptions) {
    this.#options = options;
  }

  /** Undefined if there is no report about the asset. */
  async fetchMarketInsights(assetId: string): Promise<MarketInsightsReport | undefined> {
    try {
      // Encoding keeps an id within its parameter: `eip155:1/slip44:60` becomes
      // `eip155%3A1%2Fslip44%3A60`. The check runs after the policy has finished, so an answer of
      // the wrong shape isn't retried.
      return v.parse(MarketInsightsReportSchema, await this.#read(`/v1/insights?asset=${encodeURIComponent(assetId)}`));
    } catch (error) {
      // Only status 404 means that there is no report. Other failures, including a failed schema
      // check, must reach the caller, or the controller would cache them as a missing report.
      if (error instanceof HttpError && error.httpStatus === 404) return undefined;
      throw error;
    }
  }

  async fetchTrends(): Promise<TrendItem[]> {
    const { trends } = v.parse(TrendsSchema, await this.#read('/v1/trends'));
    return trends;
  }

  #read(path: string): Promise<unknown> {
    const { baseUrl, fetchFunction, policyOptions } = this.#options;
    // `policyOptions` comes last, so it can replace both defaults.
    this.#policy ??= createServicePolicy({
      // Don't retry refused requests: the answer would be the same.
      retryFilterPolicy: (error) => !(error instanceof HttpError) || error.httpStatus >= 500,
      maxConsecutiveFailures: Number.POSITIVE_INFINITY,
      ...policyOptions,
    });
    return this.#policy.execute(() => fetchJson(`${baseUrl}${path}`, { fetchFunction, timeoutMs: TIMEOUT_MS }));
  }
}

import {
  BaseDataService,
  type BaseDataServiceOptions,
  type FetchFunction,
  fetchAndRead,
  HttpError,
  isYoungerThan,
  wait,
} from '@nembra/controller-host';
import { getOptionalBearerToken } from '@nembra/profile-sync-controller';
import * as v from 'valibot';
import { makeInitCoverageCheckBody, makeSignatureCoverageBody, parseSignatureRequestMethod } from './requests';
import {
  type CheckCoverageRequest,
  type CheckSignatureCoverageRequest,
  type CorvelApiServiceMessenger,
  type CoverageResult,
  Env,
  type LogSignatureRequest,
  type LogTransactionRequest,
} from './types';

export const serviceName = 'CorvelApiService';

const TIMEOUT_MS = 10_000;
const DEFAULT_RESULT_TIMEOUT_MS = 60_000;
const DEFAULT_POLL_INTERVAL_MS = 1_000;

const TextSchema = v.pipe(v.string(), v.maxLength(500));
const InitSchema = v.object({ coverageId: v.pipe(TextSchema, v.minLength(1)) });
const ResultSchema = v.object({
  status: TextSchema,
  message: v.optional(TextSchema),
  reasonCode: v.optional(TextSchema),
});

export type CorvelApiServiceOptions = Pick<
  BaseDataServiceOptions<typeof serviceName, CorvelApiServiceMessenger>,
  'messenger' | 'queryClientConfig' | 'policyOptions'
> & {
  /** The base URL of each environment. */
  urls: Partial<Record<Env, string>>;
  env?: Env;
  fetch: FetchFunction;
  captureException?: (error: Error) => void;
  getCoverageResultTimeout?: number;
  getCoverageResultPollInterval?: number;
};

/** The client of the service that assesses transactions and signature requests, and gets a report of what was sent. */
export class CorvelApiService extends BaseDataService<typeof serviceName, CorvelApiServiceMessenger> {
  readonly #options: CorvelApiServiceOptions;
  /** The latest poll of each request. An older one stops. */
  readonly #polls = new Map<string, object>();

  constructor(options: CorvelApiServiceOptions) {
    const { messenger, fetch, queryClientConfig, policyOptions = { maxRetries: 0 } } = options;
    super({ name: serviceName, messenger, fetchFunction: fetch, queryClientConfig, policyOptions });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, [
      'checkCoverage',
      'checkSignatureCoverage',
      'logSignature',
      'logTransaction',
    ]);
  }

  checkCoverage({ txMeta, coverageId }: CheckCoverageRequest): Promise<CoverageResult> {
    return this.#check('transaction', txMeta.id, coverageId, () => makeInitCoverageCheckBody(txMeta));
  }

  checkSignatureCoverage({ signatureRequest, coverageId }: CheckSignatureCoverageRequest): Promise<CoverageResult> {
    return this.#check('signature', signatureRequest.id, coverageId, () => makeSignatureCoverageBody(signatureRequest));
  }

  async logSignature({ signatureRequest, signature, status }: LogSignatureRequest): Promise<void> {
    const { from, origin } = signatureRequest.messageParams;
    const method = parseSignatureRequestMethod(signatureRequest);
    await this.#post('signature/log', { from, method, origin, signature, status });
  }

  async logTransaction({ txMeta, transactionHash, rawTransactionHex, status }: LogTransactionRequest): Promise<void> {
    const { chainId, origin } = txMeta;
    await this.#post('transaction/log', { chainId, origin, rawTransactionHex, status, transactionHash });
  }

  async #check(
    kind: 'transaction' | 'signature',
    key: string,
    known: string | undefined,
    makeBody: () => object,
  ): Promise<CoverageResult> {
    const coverageId =
      known ?? v.parse(InitSchema, await this.#initCoverageCheck(`${kind}/coverage/init`, makeBody(), key)).coverageId;
    return this.#getCoverageResult(key, coverageId, `${kind}/coverage/result`);
  }

  async #initCoverageCheck(path: string, body: object, key: string): Promise<unknown> {
    try {
      return await this.fetchQuery({
        queryKey: [`${serviceName}:initCoverageCheck`, path, key],
        queryFn: () => this.#post(path, body, 'Failed to init coverage check'),
        staleTime: 0,
        gcTime: 0,
      });
    } catch (error) {
      this.#options.captureException?.(new Error('Failed to init coverage check', { cause: error }));
      throw error;
    }
  }

  async #getCoverageResult(key: string, coverageId: string, path: string): Promise<CoverageResult> {
    const {
      getCoverageResultTimeout = DEFAULT_RESULT_TIMEOUT_MS,
      getCoverageResultPollInterval = DEFAULT_POLL_INTERVAL_MS,
    } = this.#options;
    const poll = {};
    this.#polls.set(key, poll);
    const startedAt = Date.now();
    for (;;) {
      try {
        const answer = v.parse(ResultSchema, await this.#post(path, { coverageId }, 'Failed to get coverage result'));
        if (this.#polls.get(key) === poll) this.#polls.delete(key);
        return { ...answer, coverageId, metrics: { latency: Date.now() - startedAt } };
      } catch (error) {
        const isOver = !isYoungerThan(getCoverageResultTimeout, startedAt);
        if (isOver || this.#polls.get(key) !== poll) throw error;
      }
      await wait(getCoverageResultPollInterval);
    }
  }

  async #post(path: string, body: object, failure = 'Failed to report'): Promise<unknown> {
    const { env = Env.PRD, fetch: fetchFunction, messenger, urls } = this.#options;
    const token = await getOptionalBearerToken(() => messenger.call('AuthenticationController:getBearerToken'));
    const init = {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
      body: JSON.stringify(body),
      fetchFunction,
      timeoutMs: TIMEOUT_MS,
    };
    return fetchAndRead(`${getCorvelApiBaseUrl(env, urls)}/${path}`, init, async (response) => {
      const answer = (await response.json().catch(() => undefined)) as
        | { message?: string; status?: string }
        | undefined;
      if (response.status === 200) return answer;
      throw new HttpError(response.status, `${failure}: ${answer?.message ?? answer?.status ?? response.status}`);
    });
  }
}

export function getCorvelApiBaseUrl(env: Env, urls: Partial<Record<Env, string>>): string {
  const url = urls[env];
  if (!url) throw new Error('invalid environment configuration');
  return url;
}

/*
 * Sends the two requests of a report: one fetches nonces, the other submits the proven accounts.
 * Both pass through a shared policy and then #post, which gets a bearer token, sends JSON and
 * turns a failed status into an error. The controller reaches the service through the messenger,
 * under the action names that the constructor registers.
 */
import { createServicePolicy, type FetchFunction, fetchAndRead, HttpError } from '@nembra/controller-host';
import { parseNonceAnswer } from './nonceAnswer';
import { type ProfileMetrics, type ProfileMetricsServiceMessenger, serviceName } from './types';

export { serviceName };

/**
 * The most identifiers in one request; fetchNonces splits longer lists.
 */
export const MAX_NONCE_BATCH_SIZE = 50;
const TIMEOUT_MS = 15_000;

export const getAuthUrl = (authApiUrl: string) => `${authApiUrl}/api/v2`;

/** Sends profile metrics to the back end where the wallet signs in. */
export class ProfileMetricsService {
  readonly name = serviceName;
  readonly #messenger: ProfileMetricsServiceMessenger;
  readonly #fetch: FetchFunction;
  readonly #url: string;
  /**
   * One policy for both methods, so they share whatever state it keeps.
   */
  readonly #policy = createServicePolicy();

  constructor({
    messenger,
    fetch,
    authApiUrl,
  }: {
    messenger: ProfileMetricsServiceMessenger;
    fetch: FetchFunction;
    authApiUrl: string;
  }) {
    this.#messenger = messenger;
    this.#fetch = fetch;
    this.#url = getAuthUrl(authApiUrl);
    messenger.registerMethodActionHandlers(this, ['submitMetrics', 'fetchNonces']);
  }

  /**
   * The entropy source is not part of the body. It only selects the bearer token, and with it the
   * profile that receives the accounts.
   */
  async submitMetrics({ kestlyticsId, entropySource, accounts }: ProfileMetrics, signal?: AbortSignal): Promise<void> {
    const body = { kestlytics_id: kestlyticsId, accounts };
    // The policy wraps the whole of #post, so each attempt asks for the token again. The answer's
    // content is not read: a good status is enough.
    await this.#policy.execute(() =>
      this.#post('/profile/accounts', body, entropySource, async () => undefined, signal),
    );
  }

  /** A nonce for each identifier, by identifier. */
  async fetchNonces(identifiers: string[], entropySource?: string, signal?: AbortSignal): Promise<Map<string, string>> {
    const nonces = new Map<string, string>();
    // Batches run in sequence, and one failure rejects the whole call without a partial result. An
    // empty list sends nothing and gives an empty map.
    for (let first = 0; first < identifiers.length; first += MAX_NONCE_BATCH_SIZE) {
      const batch = identifiers.slice(first, first + MAX_NONCE_BATCH_SIZE);
      const answer = await this.#policy.execute(() => this.#fetchBatch(batch, entropySource, signal));
      for (const [identifier, nonce] of answer) nonces.set(identifier, nonce);
    }
    return nonces;
  }

  #fetchBatch(
    identifiers: string[],
    entropySource: string | undefined,
    signal: AbortSignal | undefined,
  ): Promise<Map<string, string>> {
    const path = '/nonce/batch';
    const url = `${this.#url}${path}`;
    const read = async (response: Response) => {
      // A body that is not JSON becomes undefined, so the parser judges it and no syntax error
      // escapes.
      const records = parseNonceAnswer(await response.json().catch(() => undefined));
      if (!records) throw new Error(`Malformed response received from '${url}'`);
      const nonces = new Map(records.map(({ identifier, nonce }) => [identifier, nonce]));
      // Both checks are needed. For a request of A and B, the answer A, A has the right length but
      // lacks B, and the answer A, B, C has both but is too long. Callers can therefore rely on a
      // nonce for each identifier.
      if (records.length !== identifiers.length || !identifiers.every((identifier) => nonces.has(identifier))) {
        throw new Error(`Fetching '${url}' returned a response whose identifier set does not match the request`);
      }
      return nonces;
    };
    return this.#post(path, { identifiers }, entropySource, read, signal);
  }

  async #post<Result>(
    path: string,
    body: object,
    entropySource: string | undefined,
    read: (response: Response) => Promise<Result>,
    signal?: AbortSignal,
  ): Promise<Result> {
    // Checked before the token is requested, so that a stopped report does not cause a sign-in.
    if (signal?.aborted) throw new Error('The report was stopped');
    const token = await this.#messenger.call('AuthenticationController:getBearerToken', entropySource);
    const url = `${this.#url}${path}`;
    // The token alone identifies the user: "omit" keeps cookies out of the request. The signal
    // lets the caller cancel it on the way.
    const options = {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      credentials: 'omit',
      signal,
    } as const;
    return fetchAndRead(url, { ...options, fetchFunction: this.#fetch, timeoutMs: TIMEOUT_MS }, (response) => {
      // Only a successful response reaches the reader. Any other becomes an HttpError that carries
      // the status.
      if (response.ok) return read(response);
      throw new HttpError(response.status, `Fetching '${url}' failed with status '${response.status}'`);
    });
  }
}

/*
 * Sends quote reports to the bridge API and reads quote statuses back, turning every failure into
 * an outcome value. Both public calls go through #ask, which adds the headers and the timeout and
 * hands the response to a reader function. The readers throw on answers they cannot use, and the
 * public methods catch that, so a new reader can simply throw as well.
 */
import {
  getClientHeaders,
  type QuoteStatusGetResponse,
  QuoteStatusGetResponseSchema,
  type QuoteStatusUpdateRequest,
  type QuoteStatusUpdateResponse,
  QuoteStatusUpdateResponseSchema,
} from '@nembra/bridge-controller';
import { type FetchFunction, fetchAndRead, HttpError } from '@nembra/controller-host';
import { toErrorMessage } from '@nembra/primitives';
import * as v from 'valibot';

const TIMEOUT_MS = 10_000;

type ErrorDetails = { errorType?: string; statusCode?: number };

export class QuoteStatusUpdateError extends Error {
  override readonly name = 'QuoteStatusUpdateError';

  constructor(
    message: string,
    readonly details: ErrorDetails = {},
  ) {
    // The type goes in front of the text, so an errorType of 'X' gives '[X] message'.
    super(details.errorType ? `[${details.errorType}] ${message}` : message);
  }
}

export class QuoteStatusGetError extends Error {
  override readonly name = 'QuoteStatusGetError';

  /**
   * retryable tells the caller whether asking again could help. It is false unless set.
   */
  constructor(
    message: string,
    readonly details: ErrorDetails = {},
    readonly retryable = false,
  ) {
    super(message);
  }
}

/** refused: the back end has read the report and rejects it. failed: it may not have received it. */
export type QuoteStatusUpdateWithRetryOutcome = {
  type: 'acknowledged' | 'refused' | 'failed';
  response?: QuoteStatusUpdateResponse;
};
export type QuoteStatusGetWithRetryOutcome = {
  type: 'found' | 'failed';
  response?: QuoteStatusGetResponse;
  error?: Error;
};

/**
 * Throws if the body does not fit the schema. The parsed result is dropped, so the caller goes on
 * with the body as it came.
 */
export function validateQuoteStatusUpdateResponse(response: unknown): asserts response is QuoteStatusUpdateResponse {
  v.parse(QuoteStatusUpdateResponseSchema, response);
}

export function validateQuoteStatusGetResponse(response: unknown): asserts response is QuoteStatusGetResponse {
  v.parse(QuoteStatusGetResponseSchema, response);
}

export type BridgeApiAccess = {
  baseUrl: string;
  clientId: string;
  clientVersion?: string;
  fetch: FetchFunction;
  getJwt(): Promise<string | undefined>;
};

/**
 * Reports the result of a quote to the bridge API, and requests the quote's status there. Neither call throws: see the
 * returned outcome.
 */
export class QuoteStatusApiService {
  readonly #access: BridgeApiAccess;

  constructor(access: BridgeApiAccess) {
    this.#access = access;
  }

  async updateQuoteStatus(request: QuoteStatusUpdateRequest): Promise<QuoteStatusUpdateWithRetryOutcome> {
    try {
      // The await matters: without it a rejected promise would leave the method past the catch.
      return await this.#ask('/updateQuoteStatus', { method: 'POST', body: JSON.stringify(request) }, readUpdate);
    } catch {
      return { type: 'failed' };
    }
  }

  async getQuoteStatus(quoteId: string): Promise<QuoteStatusGetWithRetryOutcome> {
    try {
      const path = `/getQuoteStatus?${new URLSearchParams({ quoteId })}`;
      const response = await this.#ask(path, {}, async (answer) => {
        const { ok, status } = answer;
        // Server errors from 500 up are marked retryable, while a refusal such as 404 is final.
        if (!ok)
          throw new QuoteStatusGetError(`The status was refused: ${status}`, { statusCode: status }, status >= 500);
        const body: unknown = await answer.json();
        validateQuoteStatusGetResponse(body);
        return body;
      });
      return { type: 'found', response };
    } catch (error) {
      // An error raised above keeps its own retryable flag. Anything else, such as a network
      // failure or a body that does not fit the schema, is wrapped as retryable.
      const isOwn = error instanceof QuoteStatusGetError;
      return { type: 'failed', error: isOwn ? error : new QuoteStatusGetError(toErrorMessage(error), {}, true) };
    }
  }

  async #ask<Result>(path: string, init: RequestInit, read: (response: Response) => Promise<Result>): Promise<Result> {
    // getJwt is called detached from the access object, so an implementation must not rely on
    // this.
    const { baseUrl, clientId, clientVersion, fetch: fetchFunction, getJwt } = this.#access;
    // The token is requested anew for each call. If that fails, the error surfaces inside the
    // caller's try block and becomes a failed outcome.
    const headers = getClientHeaders({ clientId, clientVersion, jwt: await getJwt() });
    const withHeaders = { ...init, headers: { ...headers, ...(init.body && { 'Content-Type': 'application/json' }) } };
    return fetchAndRead(`${baseUrl}${path}`, { ...withHeaders, fetchFunction, timeoutMs: TIMEOUT_MS }, read);
  }
}

async function readUpdate(answer: Response): Promise<QuoteStatusUpdateWithRetryOutcome> {
  // The body of a successful answer is not read, so its content cannot turn an accepted report
  // into a failure.
  if (answer.ok) return { type: 'acknowledged' };
  // Throwing makes the outcome failed instead of refused, because a server error does not show
  // that the report was judged.
  if (answer.status >= 500) throw new HttpError(answer.status, 'The bridge service does not take reports now');
  // A refusal counts as one only if its body is JSON that fits the schema. Otherwise this throws,
  // and the outcome is failed.
  const response: unknown = await answer.json();
  validateQuoteStatusUpdateResponse(response);
  return { type: 'refused', response };
}

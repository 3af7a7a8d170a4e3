import {
  ConnectionLostError,
  fetchAndRead,
  HttpError,
  type RequestOptions,
  RequestTimeoutError,
} from '@nembra/controller-host';
import { isObject } from '@nembra/primitives';

const TIMEOUT_MS = 20_000;
const LONGEST_MESSAGE = 300;

/** The service answered with an error status. */
export class ServiceError extends Error {
  override readonly name = 'ServiceError';

  constructor(
    message: string,
    readonly status: number,
  ) {
    super(message);
  }
}

/** Whether the service has certainly refused the request. Without an answer the result is unknown. */
export const isServiceRefusal = (error: unknown): boolean =>
  error instanceof ServiceError && error.status >= 400 && error.status < 500;

/** Whether the service gave no real answer, so that a retry may succeed. */
export function isUnreachable(error: unknown): boolean {
  if (error instanceof ServiceError) return error.status >= 500;
  // Thrown by the simulation service.
  if (error instanceof HttpError) return error.httpStatus >= 500;
  if (error instanceof ConnectionLostError || error instanceof RequestTimeoutError) return true;
  return error instanceof Error && isUnreachable(error.cause);
}

/** Returns the unchecked JSON of the answer. Throws the service's own message if there is one. */
export function askService(url: string, options: RequestOptions): Promise<unknown> {
  return fetchAndRead(url, { timeoutMs: TIMEOUT_MS, ...options }, async (response) => {
    if (response.ok) {
      // The request was processed, but its result is unknown.
      return response.json().catch(() => {
        throw new ServiceError('The answer cannot be read', response.status);
      });
    }
    const body: unknown = await response.json().catch(() => undefined);
    const message = isObject(body) ? (body.message ?? body.error) : undefined;
    const words = typeof message === 'string' ? message.slice(0, LONGEST_MESSAGE) : '';
    throw new ServiceError(words ? `${response.status} - ${words}` : String(response.status), response.status);
  });
}

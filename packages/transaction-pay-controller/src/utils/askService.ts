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

/** The service has answered, and not with a success. */
export class ServiceError extends Error {
  override readonly name = 'ServiceError';

  constructor(
    message: string,
    readonly status: number,
  ) {
    super(message);
  }
}

/** Whether the service has certainly not done what it was asked for. Without an answer nobody knows. */
export const isServiceRefusal = (error: unknown): boolean =>
  error instanceof ServiceError && error.status >= 400 && error.status < 500;

/** Whether nothing has been said yet, so that another try may end otherwise. */
export function isUnreachable(error: unknown): boolean {
  if (error instanceof ServiceError) return error.status >= 500;
  // Of whoever tries payments out.
  if (error instanceof HttpError) return error.httpStatus >= 500;
  if (error instanceof ConnectionLostError || error instanceof RequestTimeoutError) return true;
  return error instanceof Error && isUnreachable(error.cause);
}

/** Gives the JSON of an answer, not yet checked. Fails with the service's own words where it has any. */
export function askService(url: string, options: RequestOptions): Promise<unknown> {
  return fetchAndRead(url, { timeoutMs: TIMEOUT_MS, ...options }, async (response) => {
    if (response.ok) {
      // It has done something, and nobody can say what.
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

import { type JsonRpcError, providerErrors } from './jsonRpcErrors';

const CLEARED = 'requestCleared';

/** What a requester hears when its request is taken away before the user has answered it. */
export function requestClearedError(): JsonRpcError {
  return providerErrors.userRejectedRequest({ data: { cause: CLEARED } });
}

/** Tells such a request from one that the user has refused. */
export function isClearedRequest(error: unknown): boolean {
  return (error as { data?: { cause?: unknown } } | undefined)?.data?.cause === CLEARED;
}

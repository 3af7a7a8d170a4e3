import { type JsonRpcError, providerErrors } from './jsonRpcErrors';

const CLEARED = 'requestCleared';

/** The error for a requester whose request was removed before the user answered it. */
export function requestClearedError(): JsonRpcError {
  return providerErrors.userRejectedRequest({
    message: 'The wallet withdrew the request before the user had answered it.',
    data: { cause: CLEARED },
  });
}

/** Distinguishes such an error from a rejection by the user. */
export function isClearedRequest(error: unknown): boolean {
  return (error as { data?: { cause?: unknown } } | undefined)?.data?.cause === CLEARED;
}

import { ConnectionLostError, HttpError, RequestTimeoutError } from '@nembra/controller-host';

export type RetryReason =
  | 'connection_failed'
  | 'response_not_json'
  | 'non_successful_http_status'
  | 'timed_out'
  | 'connection_reset'
  | 'unknown';

/** Why a request is retried. The first matching check decides. */
export function classifyRetryReason(error: unknown): RetryReason {
  if (!(error instanceof Error)) return 'unknown';
  if (error instanceof ConnectionLostError && systemCodeOf(error) !== 'ECONNRESET') return 'connection_failed';
  if (error instanceof SyntaxError) return 'response_not_json';
  if (error instanceof HttpError) return 'non_successful_http_status';
  if (error instanceof RequestTimeoutError || systemCodeOf(error) === 'ETIMEDOUT') return 'timed_out';
  if (systemCodeOf(error) === 'ECONNRESET') return 'connection_reset';
  return 'unknown';
}

/** The code is in the innermost cause, on platforms that have such codes. */
function systemCodeOf(error: Error): string | undefined {
  if (error.cause instanceof Error) return systemCodeOf(error.cause);
  const { code } = error as { code?: unknown };
  if (code === 'UND_ERR_SOCKET') return 'ECONNRESET';
  return typeof code === 'string' ? code : undefined;
}

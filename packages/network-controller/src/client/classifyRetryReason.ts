import { HttpError, RequestTimeoutError } from '@nembra/controller-host';

export type RetryReason =
  | 'connection_failed'
  | 'response_not_json'
  | 'non_successful_http_status'
  | 'timed_out'
  | 'connection_reset'
  | 'unknown';

/** Why a request has to be tried again. The first test that holds decides. */
export function classifyRetryReason(error: unknown): RetryReason {
  if (!(error instanceof Error)) return 'unknown';
  if (isConnectionError(error)) return 'connection_failed';
  if (error instanceof SyntaxError) return 'response_not_json';
  if (error instanceof HttpError) return 'non_successful_http_status';
  if (error instanceof RequestTimeoutError || systemCodeOf(error) === 'ETIMEDOUT') return 'timed_out';
  if (systemCodeOf(error) === 'ECONNRESET') return 'connection_reset';
  return 'unknown';
}

// Every platform has its own words for a request that could not be sent, and no code.
const CONNECTION_MESSAGE = /^(fetch failed|failed to fetch|network request failed|network ?error|load failed)/i;

function isConnectionError(error: Error): boolean {
  return CONNECTION_MESSAGE.test(error.message) && systemCodeOf(error) !== 'ECONNRESET';
}

function systemCodeOf(error: Error): string | undefined {
  const { code } = (error.cause ?? error) as { code?: unknown };
  if (code === 'UND_ERR_SOCKET') return 'ECONNRESET';
  return typeof code === 'string' ? code : undefined;
}

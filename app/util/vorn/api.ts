import { fetchAndRead, RequestTimeoutError } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import { requireVornObject, VornApiError } from '@nembra/vorn-protocol';
import { getVornApiBaseUrl } from './distribution';

export type VornRequestInit = { method: 'GET' | 'POST'; headers: Record<string, string>; body?: string };
export type VornRequestOptions = { timeoutMs?: number };
/** A response that was received completely. */
export type VornResponse = { status: number; text: string };

const REQUEST_TIMEOUT_MS = 20_000;

/** Resolves for every HTTP status. Rejects with a `ConnectionLostError` if the connection is lost. */
export async function requestVornApi(
  path: `/api/v1/${string}`,
  init: VornRequestInit,
  { timeoutMs = REQUEST_TIMEOUT_MS }: VornRequestOptions = {},
): Promise<VornResponse> {
  try {
    return await fetchAndRead(getVornApiBaseUrl() + path, { ...init, timeoutMs }, async (response) => ({
      status: response.status,
      text: await response.text(),
    }));
  } catch (error) {
    throw error instanceof RequestTimeoutError ? new VornApiError('VORN request timed out') : error;
  }
}

/** The body of a successful response, including a list's paging fields. */
export function readVornApiEnvelope({ status, text }: VornResponse): Record<string, unknown> {
  const body = tryParseJson(text);
  if (status >= 200 && status < 300) return requireVornObject(body, 'response');
  // Do not copy the back end's message: it may quote the request, including its token.
  const code = (body as { error?: { code?: unknown } } | null | undefined)?.error?.code;
  throw new VornApiError(
    `VORN request failed with status ${status}`,
    typeof code === 'string' ? code : undefined,
    status,
  );
}

export function readVornApiData(response: VornResponse): unknown {
  return readVornApiEnvelope(response).data;
}

/** Sends a GET request, or a POST request if there is a body, and returns the response's data. */
export async function fetchVornData(
  path: `/api/v1/${string}`,
  { body, token }: { body?: object; token?: string } = {},
  options: VornRequestOptions = {},
): Promise<unknown> {
  const headers = {
    Accept: 'application/json',
    ...(token && { Authorization: `Bearer ${token}` }),
    ...(body && { 'Content-Type': 'application/json' }),
  };
  const init: VornRequestInit = body
    ? { method: 'POST', headers, body: JSON.stringify(body) }
    : { method: 'GET', headers };
  return readVornApiData(await requestVornApi(path, init, options));
}

import { type FetchFunction, fetchAndRead, RequestTimeoutError } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import { CardApiError } from './errors';

export type CardRequest = {
  baseUrl: string;
  path: string;
  method?: 'GET' | 'POST' | 'PUT' | 'PATCH';
  body?: unknown;
  headers?: Record<string, string>;
  timeoutMs?: number;
  fetchFunction?: FetchFunction;
};

/**
 * Sends a request and returns the unchecked body of a successful answer, or undefined if it is empty. Every failure is
 * a `CardApiError`. The time-out covers reading the body too.
 */
export async function requestJson(request: CardRequest): Promise<unknown> {
  const { path, timeoutMs = 15_000 } = request;
  const { status, text } = await send(request, timeoutMs).catch((error) => {
    throw new CardApiError(error instanceof RequestTimeoutError ? 408 : 0, path);
  });
  if (status < 200 || status > 299) throw new CardApiError(status, path, text);
  if (!text) return undefined;
  const body = tryParseJson(text);
  // Not JSON, for example a proxy's own page. The error keeps the success status.
  if (body === undefined) throw new CardApiError(status, path, text);
  return body;
}

const send = ({ baseUrl, path, method = 'GET', body, headers, fetchFunction }: CardRequest, timeoutMs: number) =>
  fetchAndRead(
    baseUrl + path,
    {
      method,
      headers: { 'Content-Type': 'application/json', Accept: 'application/json', ...headers },
      body: body === undefined ? undefined : JSON.stringify(body),
      timeoutMs,
      fetchFunction,
    },
    async (response) => ({ status: response.status, text: await response.text() }),
  );

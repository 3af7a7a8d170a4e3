import { type FetchFunction, fetchAndRead, HttpError } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';

export type HttpRequest = {
  url: string;
  method?: string;
  headers?: Record<string, string>;
  signal?: AbortSignal;
  /** Tells which answers are given to the caller; any other fails with an `HttpError`. Those below 400 unless told. */
  validateStatus?(status: number): boolean;
};

/** The body is not checked yet. */
export type HttpResponse = { status: number; data: unknown };

export type HttpClient = { request(request: HttpRequest): Promise<HttpResponse> };

export function createHttpClient({
  fetchFunction,
  getHeaders,
}: {
  fetchFunction?: FetchFunction;
  /** What goes along with every request. */
  getHeaders?(): Record<string, string>;
}): HttpClient {
  return {
    request: ({ url, validateStatus = (status) => status < 400, headers, ...init }) =>
      fetchAndRead(url, { fetchFunction, ...init, headers: { ...getHeaders?.(), ...headers } }, async (response) => {
        const { status } = response;
        // The address holds the wallet's, and has no place in an error.
        if (!validateStatus(status)) throw new HttpError(status, `The on-ramp service answered with status ${status}`);
        const text = await response.text();
        return { status, data: tryParseJson(text) ?? text };
      }),
  };
}

import { type FetchFunction, fetchAndRead, HttpError } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';

export type HttpRequest = {
  url: string;
  method?: string;
  headers?: Record<string, string>;
  signal?: AbortSignal;
  /**
   * Returns whether a status is passed on to the caller; any other throws an `HttpError`. The default accepts those
   * below 400.
   */
  validateStatus?(status: number): boolean;
};

/** `data` is not checked yet. */
export type HttpResponse = { status: number; data: unknown };

export type HttpClient = { request(request: HttpRequest): Promise<HttpResponse> };

export function createHttpClient({
  fetchFunction,
  getHeaders,
}: {
  fetchFunction?: FetchFunction;
  /** Headers for every request. */
  getHeaders?(): Record<string, string>;
}): HttpClient {
  return {
    request: ({ url, validateStatus = (status) => status < 400, headers, ...init }) =>
      fetchAndRead(url, { fetchFunction, ...init, headers: { ...getHeaders?.(), ...headers } }, async (response) => {
        const { status } = response;
        // The URL contains the wallet's address, which must not appear in an error.
        if (!validateStatus(status)) throw new HttpError(status, `The on-ramp service answered with status ${status}`);
        const text = await response.text();
        return { status, data: tryParseJson(text) ?? text };
      }),
  };
}

import type { CardTokenSet } from '../records';
import { type CardRequest, requestJson } from '../requestJson';

type ImmersveRequest = Pick<CardRequest, 'method' | 'body' | 'headers'> & {
  /** Whose session it is. */
  tokenSet?: CardTokenSet;
  baseURL?: string;
  timeout?: number;
};

/** The one way to the issuer. */
export class ImmersveService {
  readonly #getBaseUrl: () => string;

  constructor({ getBaseUrl }: { getBaseUrl(): string }) {
    this.#getBaseUrl = getBaseUrl;
  }

  request(url: string, { tokenSet, baseURL, timeout, headers, ...request }: ImmersveRequest = {}): Promise<unknown> {
    const isWhole = /^https?:\/\//i.test(url);
    return requestJson({
      ...request,
      // A whole address opens what it leads to: it is no part of an error.
      baseUrl: isWhole ? url : (baseURL ?? this.#getBaseUrl()),
      path: isWhole ? '' : url,
      timeoutMs: timeout,
      headers: { ...headers, ...(tokenSet && { Authorization: `Bearer ${tokenSet.accessToken}` }) },
    });
  }

  get(url: string, tokenSet?: CardTokenSet): Promise<unknown> {
    return this.request(url, { tokenSet });
  }

  post(url: string, body: unknown, tokenSet?: CardTokenSet, headers?: Record<string, string>): Promise<unknown> {
    return this.request(url, { method: 'POST', body, tokenSet, headers });
  }

  patch(url: string, body: unknown, tokenSet?: CardTokenSet): Promise<unknown> {
    return this.request(url, { method: 'PATCH', body, tokenSet });
  }
}

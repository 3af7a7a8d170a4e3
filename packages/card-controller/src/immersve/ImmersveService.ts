import type { CardTokenSet } from '../records';
import { type CardRequest, requestJson } from '../requestJson';

type ImmersveRequest = Pick<CardRequest, 'method' | 'body' | 'headers'> & {
  /** The session that the request belongs to. */
  tokenSet?: CardTokenSet;
  baseURL?: string;
  timeout?: number;
};

/** Sends all requests to the issuer. */
export class ImmersveService {
  readonly #getBaseUrl: () => string;

  constructor({ getBaseUrl }: { getBaseUrl(): string }) {
    this.#getBaseUrl = getBaseUrl;
  }

  request(url: string, { tokenSet, baseURL, timeout, headers, ...request }: ImmersveRequest = {}): Promise<unknown> {
    const isWhole = /^https?:\/\//i.test(url);
    return requestJson({
      ...request,
      // A full URL may grant access to its content, so it must not appear in an error as the path.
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

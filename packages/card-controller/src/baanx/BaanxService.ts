import { isRecord } from '@nembra/primitives';
import type { CardLocation, CardTokenSet } from '../records';
import { type CardRequest, requestJson } from '../requestJson';

const TIMEOUT_MS = 10_000;

export type BaanxConfig = { apiKey: string; baseUrl: string };

export type BaanxRequest = Pick<CardRequest, 'method' | 'body' | 'headers'> & { location: CardLocation };

/** Sends all requests to the issuer. Accounts of US residents are in a separate region. */
export class BaanxService {
  readonly apiKey: string;
  readonly #baseUrl: string;

  constructor({ apiKey, baseUrl }: BaanxConfig) {
    this.apiKey = apiKey;
    this.#baseUrl = baseUrl;
  }

  /** Whether a URL is on the issuer's server, or at least uses https. */
  isOwnUrl(url: string): boolean {
    return url.startsWith('https://') || url.startsWith(`${this.#baseUrl}/`);
  }

  request(path: string, { location, headers, ...request }: BaanxRequest): Promise<unknown> {
    return requestJson({
      ...request,
      baseUrl: this.#baseUrl,
      path,
      timeoutMs: TIMEOUT_MS,
      headers: { 'x-client-key': this.apiKey, 'x-us-env': String(location === 'us'), ...headers },
    });
  }

  /** Sends a request for a signed-in user. */
  requestAs(tokens: CardTokenSet, path: string, request: Omit<BaanxRequest, 'location'> = {}): Promise<unknown> {
    const { accessToken, location } = tokens;
    const headers = { ...request.headers, Authorization: `Bearer ${accessToken}` };
    return this.request(path, { ...request, location, headers });
  }
}

/** The issuer wraps some answers in "data". */
export const unwrapData = (answer: unknown): unknown => (isRecord(answer) && answer.data ? answer.data : answer);

/** The region of an account, by the user's country. */
export const mapCountryToLocation = (country: string | null | undefined): CardLocation =>
  country?.toUpperCase() === 'US' ? 'us' : 'international';

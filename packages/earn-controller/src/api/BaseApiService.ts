import { fetchAndRead } from '@nembra/controller-host';
import { isObject } from '@nembra/primitives';

const TIMEOUT_MS = 15_000;

export type EarnApiOptions = {
  /** The URL of the staking service, without a slash at the end. */
  url: string;
  version?: number;
};

export function getBaseUrl({ url, version = 1 }: EarnApiOptions): string {
  return `${url}/v${version}`;
}

/** Sends requests to the staking service. Responses are `unknown` until a schema has checked them. */
export class BaseApiService {
  readonly baseUrl: string;

  constructor(options: EarnApiOptions) {
    this.baseUrl = getBaseUrl(options);
  }

  /** Also throws for an error with a success status. */
  async fetchFromApi(path: string): Promise<unknown> {
    const { isOk, status, body } = await fetchAndRead(
      `${this.baseUrl}/${path}`,
      { timeoutMs: TIMEOUT_MS },
      async (response) => ({ isOk: response.ok, status: response.status, body: (await response.json()) as unknown }),
    );
    if (!isOk) throw new Error(`Request failed with status ${status}`);
    if (typeof body !== 'object' || body === null) {
      throw new Error(`Received unexpected API error when calling ${path}: ${JSON.stringify(body)}`);
    }
    this.checkHttpException(body);
    return body;
  }

  checkHttpException(body: unknown): void {
    if (!isObject(body) || Array.isArray(body) || body.name !== 'HttpException') return;
    throw new Error(`Request failed with synthetic status code ${body.status}. ${body.message}`);
  }
}

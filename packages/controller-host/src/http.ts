import { followRequest } from './correctedNow';

export type FetchFunction = (url: string, init?: RequestInit) => Promise<Response>;

export type RequestOptions = RequestInit & {
  /** The platform's own when absent. */
  fetchFunction?: FetchFunction;
  /** Covers the whole request, from sending to the last byte of the body. */
  timeoutMs?: number;
};

/** An answer with a status that is not a success. */
export class HttpError extends Error {
  override readonly name: string = 'HttpError';

  constructor(
    readonly httpStatus: number,
    message: string,
  ) {
    super(message);
  }
}

export class RequestTimeoutError extends Error {
  override readonly name = 'RequestTimeoutError';
}

/** Sends a request and gives the decoded body, not yet checked. Fails with an `HttpError` on any other than a success. */
export function fetchJson(url: string, options?: RequestOptions): Promise<unknown> {
  return fetchAndRead(url, options, async (response) => {
    checkSuccess(response, url);
    return response.json();
  });
}

/** Sends a request whose answer has no body worth reading. */
export function sendRequest(url: string, options?: RequestOptions): Promise<void> {
  return fetchAndRead(url, options, async (response) => checkSuccess(response, url));
}

/**
 * Sends a request and hands the response to `read` while the time-out still runs. A name and a password in the address
 * travel in a header: nobody can fetch an address that holds them. Cookies stay behind: on a phone they are those of the
 * pages that were visited, and a page can choose an address that the wallet asks.
 */
export async function fetchAndRead<Result>(
  url: string,
  { fetchFunction = (...args) => fetch(...args), timeoutMs = 30_000, signal, ...init }: RequestOptions = {},
  read: (response: Response) => Promise<Result>,
): Promise<Result> {
  const controller = new AbortController();
  const abort = () => controller.abort();
  if (signal?.aborted) abort();
  signal?.addEventListener('abort', abort);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new RequestTimeoutError(`${hostOf(url)} did not answer within ${timeoutMs} ms`));
      abort();
    }, timeoutMs);
  });
  try {
    const request: RequestInit = { credentials: 'omit', ...init, signal: controller.signal };
    const learnTime = followRequest(url, init.method);
    const answer = fetchFunction(...withoutCredentials(url, request)).then((response) => {
      learnTime(response);
      return read(response);
    });
    return await Promise.race([timeout, answer]);
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', abort);
  }
}

function withoutCredentials(url: string, init: RequestInit): [url: string, init: RequestInit] {
  if (!/^https?:\/\/[^/?#]*@/i.test(url)) return [url, init];
  const { username, password, origin, pathname, search } = new URL(url);
  if (!username || !password) return [url, init];
  const bytes = new TextEncoder().encode(`${decodeURIComponent(username)}:${decodeURIComponent(password)}`);
  const headers = new Headers(init.headers);
  headers.set('Authorization', `Basic ${btoa(String.fromCharCode(...bytes))}`);
  return [`${origin}${pathname}${search}`, { ...init, headers }];
}

function checkSuccess(response: Response, url: string): void {
  if (!response.ok) throw new HttpError(response.status, `${hostOf(url)} answered with status ${response.status}`);
}

// Paths and query texts may carry keys and addresses, which no error may show.
function hostOf(url: string): string {
  return /^\w+:\/\/([^/?#@]+)(?=[/?#]|$)/.exec(url)?.[1] ?? 'The service';
}

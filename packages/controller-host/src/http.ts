import { followRequest } from './correctedNow';

export type FetchFunction = (url: string, init?: RequestInit) => Promise<Response>;

export type RequestOptions = RequestInit & {
  /** Defaults to the platform's `fetch`. */
  fetchFunction?: FetchFunction;
  /** The limit for the whole request, from sending to the last byte of the body. */
  timeoutMs?: number;
};

/** A response with an error status. */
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

/**
 * The connection failed before the whole response had arrived, so the service may have carried out the request. Every
 * platform has its own error for this, and on a phone it is not a `TypeError`.
 */
export class ConnectionLostError extends Error {
  override readonly name = 'ConnectionLostError';
}

/**
 * Sends a request and returns the decoded JSON, which is not checked yet. Throws an `HttpError` for an error status.
 */
export function fetchJson(url: string, options?: RequestOptions): Promise<unknown> {
  return fetchAndRead(url, options, async (response) => {
    checkSuccess(response, url);
    return response.json();
  });
}

/** Sends a request and ignores the response's body. */
export function sendRequest(url: string, options?: RequestOptions): Promise<void> {
  return fetchAndRead(url, options, async (response) => checkSuccess(response, url));
}

/**
 * Sends a request and passes the response to `read` while the time limit still applies. Throws a `ConnectionLostError`
 * when the connection fails before the body has been read; errors of `read` itself are passed on. A name and a password
 * in the URL are moved to a header, since `fetch` refuses a URL with them. Cookies are left out: on a phone they are
 * those of the sites that the user has visited, and a site can choose a URL that the wallet requests.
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
    const toLost = (cause: unknown) =>
      signal?.aborted ? cause : new ConnectionLostError(`Network request failed: ${hostOf(url)}`, { cause });
    const learnTime = followRequest(url, init.method);
    const answer = fetchFunction(...withoutCredentials(url, request)).then(
      (response) => {
        learnTime(response);
        return read(withBodyErrors(response, toLost));
      },
      (error) => {
        throw isLostConnection(error) ? toLost(error) : error;
      },
    );
    return await Promise.race([timeout, answer]);
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', abort);
  }
}

// Browsers and Node throw a `TypeError`. The phone's `fetch` throws a plain error that begins like this.
const isLostConnection = (error: unknown): boolean =>
  error instanceof TypeError || (error instanceof Error && error.message.startsWith('fetch failed'));

const JSON_START = /^\s*[[{]/;

/** The response with methods that throw `toLost`'s error when the connection fails while the body is read. */
function withBodyErrors(response: Response, toLost: (error: unknown) => unknown): Response {
  const guard = <Result>(reading: Promise<Result>): Promise<Result> =>
    reading.catch((error) => {
      throw toLost(error);
    });
  // When the connection fails, a phone returns the part that has arrived as if it were the whole body.
  const isMissing = (body: string) => body === '' && Number(response.headers.get('content-length')) > 0;
  const text = async () => {
    const body = await guard(response.text());
    if (isMissing(body)) throw toLost(new SyntaxError('The body has not come'));
    const isWhole = !JSON_START.test(body) || /[\]}]\s*$/.test(body.slice(-10));
    if (isWhole || !response.headers.get('content-type')?.includes('json')) return body;
    throw toLost(new SyntaxError('The body ends too early'));
  };
  const json = async () => {
    const body = await guard(response.text());
    try {
      return JSON.parse(body);
    } catch (error) {
      throw JSON_START.test(body) || isMissing(body) ? toLost(error) : error;
    }
  };
  return replaceMembers(response, {
    text: () => text,
    json: () => json,
    arrayBuffer: () => () => guard(response.arrayBuffer()),
    blob: () => () => guard(response.blob()),
    body: () =>
      response.body &&
      replaceMembers(response.body, {
        getReader: () => () => {
          const reader = (response.body as ReadableStream<Uint8Array<ArrayBuffer>>).getReader();
          return replaceMembers(reader, { read: () => () => guard(reader.read()) });
        },
      }),
  });
}

/** `target` with some members replaced. The others are called on `target` itself, since it may be a platform object. */
function replaceMembers<Target extends object>(target: Target, members: Record<string, () => unknown>): Target {
  return new Proxy(target, {
    get(_, key) {
      const member = Object.hasOwn(members, key) && members[String(key)];
      if (member) return member();
      const value = Reflect.get(target, key, target);
      return typeof value === 'function' ? value.bind(target) : value;
    },
  });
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

// Paths and queries may contain keys and addresses, which must not appear in an error.
function hostOf(url: string): string {
  return /^\w+:\/\/([^/?#@]+)(?=[/?#]|$)/.exec(url)?.[1] ?? 'The service';
}

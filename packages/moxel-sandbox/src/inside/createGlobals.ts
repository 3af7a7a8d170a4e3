type Callback = (...args: unknown[]) => unknown;
type Givers = Record<string, () => unknown>;

/**
 * The globals that a Moxel's code can get, by name. None may give access to the page's global object: a callback called
 * by the page would have it as `this`, and a string passed to a timer would run outside the compartment.
 */
export function createGlobals(own: { moxel: object; ethereum: object; multichain: object; subtle: object }): Givers {
  const page = globalThis;
  const { fetch, crypto, setTimeout, setInterval, clearTimeout, clearInterval, queueMicrotask } = page;
  const later =
    (start: typeof setTimeout | typeof setInterval) =>
    (callback: Callback, ms?: number, ...args: unknown[]) => {
      if (typeof callback !== 'function') throw new TypeError('A timer needs a function');
      // Node returns an object, which would give access to its internals.
      return Number(start(() => void callback(...args), Number(ms ?? 0)));
    };

  return {
    isSecureContext: () => true,
    Intl: () => page.Intl,
    Date: () => page.Date,
    Math: () => page.Math,
    URL: () => page.URL,
    URLSearchParams: () => page.URLSearchParams,
    Float32Array: () => page.Float32Array,
    Float64Array: () => page.Float64Array,
    TextEncoder: () => page.TextEncoder,
    TextDecoder: () => page.TextDecoder,
    AbortController: () => page.AbortController,
    AbortSignal: () => page.AbortSignal,
    atob: () => (text: string) => page.atob(text),
    btoa: () => (text: string) => page.btoa(text),
    setTimeout: () => later(setTimeout),
    setInterval: () => later(setInterval),
    clearTimeout: () => (id: number) => clearTimeout(id),
    clearInterval: () => (id: number) => clearInterval(id),
    queueMicrotask: () => (callback: Callback) => queueMicrotask(() => void callback()),
    crypto: () => ({
      getRandomValues: <Values extends ArrayBufferView>(values: Values) =>
        crypto.getRandomValues(values as never) as Values,
      randomUUID: () => createUuid(crypto.getRandomValues(new Uint8Array(16))),
      subtle: own.subtle,
    }),
    // Disabled, because a phone writes a web view's console output to the system log, which other apps can read.
    console: () =>
      Object.fromEntries(['debug', 'info', 'log', 'warn', 'error', 'trace'].map((name) => [name, () => undefined])),
    moxel: () => own.moxel,
    ethereum: () => own.ethereum,
    multichain: () => own.multichain,
    // Web views share their cookies. Without this, a Moxel could act as a user who is signed in to a site.
    fetch: () => (input: RequestInfo, init?: RequestInit) => fetch(input, { ...init, credentials: 'omit' }),
    Headers: () => page.Headers,
    Request: () => page.Request,
    Response: () => page.Response,
    WebAssembly: () => page.WebAssembly,
  };
}

/** A version 4 UUID. Browsers have no `randomUUID` in the worker of a page without an origin. */
function createUuid(bytes: Uint8Array): string {
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  const digits = [...bytes].map((byte) => byte.toString(16).padStart(2, '0')).join('');
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

import 'fake-indexeddb/auto';
import { WebSocket } from 'ws';

// Node has no localStorage without a file to keep it in.
const texts = new Map<string, string>();
const localStorage: Storage = {
  getItem: (key) => texts.get(key) ?? null,
  setItem: (key, text) => void texts.set(key, String(text)),
  removeItem: (key) => void texts.delete(key),
  key: (index) => [...texts.keys()][index] ?? null,
  clear: () => texts.clear(),
  get length() {
    return texts.size;
  },
};

type Listener = (event: unknown) => void;

/** Reports errors as real events, like a browser's socket: other event targets refuse the error events of `ws`. */
class TestWebSocket extends WebSocket {
  readonly #errorListeners = new Map<unknown, Listener>();

  override addEventListener(type: string, listener: unknown, options?: object): void {
    const tell: Listener = (event) =>
      (listener as Listener)(Object.assign(new Event('error'), { message: Object(event).message }));
    if (type === 'error') this.#errorListeners.set(listener, tell);
    super.addEventListener(type as 'error', type === 'error' ? tell : (listener as Listener), options);
  }

  override removeEventListener(type: string, listener: unknown): void {
    const own = type === 'error' ? (this.#errorListeners.get(listener) ?? listener) : listener;
    super.removeEventListener(type as 'error', own as Listener);
  }
}

// Node 20 has no WebSocket either.
Object.assign(globalThis, { localStorage, WebSocket: globalThis.WebSocket ?? TestWebSocket });

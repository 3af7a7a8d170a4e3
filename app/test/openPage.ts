import { runInThisContext } from 'node:vm';
import { InpageBridgeWeb3 } from '@nembra/page-provider';

export type PageProvider = {
  request(request: { method: string; params?: unknown }): Promise<unknown>;
  on(event: string, listener: (...values: never[]) => void): unknown;
  removeListener(event: string, listener: (...values: never[]) => void): unknown;
};

export type OpenPage = {
  window: Window & { ethereum: PageProvider; lumarin: { multichain: PageProvider } };
  /** Posts a message directly, bypassing the page's provider. */
  post(message: unknown): void;
  run(script: string): void;
};

/** Simulates a page's window for the provider script. Its messages go to `onMessage`, as from a web view. */
export function openPage(origin: string, onMessage: (data: string) => void): OpenPage {
  const target = new EventTarget();
  const page: Record<string, unknown> = {
    location: { origin },
    crypto,
    ReactNativeWebView: { postMessage: onMessage },
    addEventListener: target.addEventListener.bind(target),
    removeEventListener: target.removeEventListener.bind(target),
    dispatchEvent: target.dispatchEvent.bind(target),
    postMessage(data: unknown, targetOrigin: string) {
      if (targetOrigin !== origin) return;
      const event = Object.assign(new Event('message'), { data: structuredClone(data), source: page, origin });
      queueMicrotask(() => target.dispatchEvent(event));
    },
  };
  page.window = page;
  const run = (script: string) =>
    runInThisContext(`(function (window, location, crypto) { ${script} })`)(page, page.location, crypto);
  run(InpageBridgeWeb3);
  return { window: page as unknown as OpenPage['window'], run, post: (message) => onMessage(JSON.stringify(message)) };
}

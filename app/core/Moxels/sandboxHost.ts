import type { SandboxWebView } from '@nembra/moxel-controller';
import { createSandboxPage } from '@nembra/moxel-sandbox';
import { NO_ORIGIN, type WebViewError, type WebViewHandle } from '~/platform/web-view';
import { AppLogger } from '~/util/logger';

/** The data for drawing one hidden web view. */
export type DrawnSandbox = {
  moxelId: string;
  /** Different for each start. */
  key: number;
  html: string;
  ref(webView: WebViewHandle | null): void;
  onMessage(message: { data: string }): void;
  onError(error: WebViewError): void;
};

const sandboxes = new Map<string, DrawnSandbox>();
const watchers = new Set<() => void>();
let drawn: readonly DrawnSandbox[] = [];
let lastKey = 0;

/** The state for the component that draws the sandboxes. */
export const drawnSandboxes = {
  read: () => drawn,
  subscribe(watcher: () => void): () => void {
    watchers.add(watcher);
    return () => watchers.delete(watcher);
  },
};

/** Creates the hidden web views. Where nothing is drawn, as on Node, tests replace the two functions. */
export const sandboxHost = {
  /** Whether a mounted component can draw a web view. */
  isDrawn: () => watchers.size > 0,
  /** Resolves with the page's first message, whose content is ignored. */
  createWebView(moxelId: string, { hasNetwork }: { hasNetwork: boolean }): Promise<SandboxWebView> {
    return new Promise((resolve, reject) => {
      let webView: WebViewHandle | null = null;
      let listener: ((text: string) => void) | undefined;
      let hasStarted = false;
      const isThere = () => sandboxes.get(moxelId) === sandbox;
      const deliver = (text: string) => {
        try {
          listener?.(text);
        } catch (error) {
          AppLogger.log('Moxels execution webview failure:', error);
        }
      };
      const handle: SandboxWebView = {
        injectScript(script) {
          if (!isThere() || !webView) throw new Error('Moxels execution webview reference not found.');
          webView.injectScript(script, NO_ORIGIN);
        },
        registerMessageListener(next) {
          if (isThere()) listener = next;
        },
        unregisterMessageListener() {
          listener = undefined;
        },
      };
      lastKey += 1;
      const sandbox: DrawnSandbox = {
        moxelId,
        key: lastKey,
        html: createSandboxPage({ hasNetwork }),
        ref(next) {
          webView = next;
        },
        onMessage({ data }) {
          if (!isThere()) return;
          if (hasStarted) return deliver(data);
          hasStarted = true;
          resolve(handle);
        },
        onError({ code }) {
          reject(new Error(`Moxels execution webview failed to load with error code: ${code}`));
          // Once the page runs, the promise is already settled, so its end is reported as a message.
          const params = { code: -32603, message: 'The sandbox has ended.' };
          if (hasStarted) deliver(JSON.stringify({ name: 'command', data: { method: 'unhandledError', params } }));
        },
      };
      sandboxes.set(moxelId, sandbox);
      draw();
    });
  },
  removeWebView(moxelId: string): void {
    if (sandboxes.delete(moxelId)) draw();
  },
};

function draw(): void {
  drawn = [...sandboxes.values()];
  for (const watcher of [...watchers]) watcher();
}

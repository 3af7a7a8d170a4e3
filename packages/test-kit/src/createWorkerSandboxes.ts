import { getSandboxScript } from '@nembra/moxel-sandbox';

type Listener = (text: string) => void;

/** Makes of a worker what the sandbox script finds in a web view. */
const PRELUDE = `
const { parentPort } = require('node:worker_threads');
const run = eval;
globalThis.ReactNativeWebView = { postMessage: (text) => parentPort.postMessage(text) };
globalThis.addEventListener = (type, listener) => {
  if (type === 'unhandledrejection') process.on('unhandledRejection', (reason) => listener({ reason }));
  else process.on('uncaughtException', (error) => listener({ error }));
};
parentPort.on('message', (script) => run(script));
`;

/**
 * Sandboxes for Moxels on Node: the script of the real page, each in a thread of its own. They take the place of the
 * hidden web views.
 */
export function createWorkerSandboxes() {
  const sandboxes = new Map<string, { terminate(): Promise<unknown> }>();
  return {
    /** The Moxels that run. */
    running: () => [...sandboxes.keys()],
    async createWebView(moxelId: string) {
      const { Worker } = await import('node:worker_threads');
      const worker = new Worker(`${PRELUDE}(0, eval)(${JSON.stringify(getSandboxScript())});`, { eval: true });
      sandboxes.set(moxelId, worker);
      let listener: Listener | undefined;
      await new Promise((resolve, reject) => {
        worker.once('message', resolve);
        worker.once('error', reject);
      });
      worker.on('message', (text) => listener?.(text));
      return {
        injectScript: (script: string) => worker.postMessage(script),
        registerMessageListener: (next: Listener) => {
          listener = next;
        },
        unregisterMessageListener: () => {
          listener = undefined;
        },
      };
    },
    removeWebView(moxelId: string): void {
      void sandboxes.get(moxelId)?.terminate();
      sandboxes.delete(moxelId);
    },
  };
}

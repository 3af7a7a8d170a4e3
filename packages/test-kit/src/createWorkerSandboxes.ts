/*
 * Runs the sandbox script in one worker thread per id and offers it through the calls of a web
 * view. Text for the script goes through an injected `hearWallet` call, and text from it goes to
 * the registered listener. The map of workers lets `removeWebView` end a thread by its id.
 */
import { getSandboxScript } from '@nembra/moxel-sandbox';

type Listener = (text: string) => void;

/** Provides in Node's worker the globals that the sandbox script needs from a page. */
const PRELUDE = `
const { parentPort } = require('node:worker_threads');
globalThis.postMessage = (text) => parentPort.postMessage(text);
globalThis.addEventListener = (type, listener) => {
  if (type === 'message') parentPort.on('message', (data) => listener({ data }));
  else if (type === 'unhandledrejection') process.on('unhandledRejection', (reason) => listener({ reason }));
  else process.on('uncaughtException', (error) => listener({ error }));
};
`;

/**
 * Sandboxes for Moxels on Node, which run the real page's script in a thread each. They replace the hidden web views.
 */
export function createWorkerSandboxes() {
  const sandboxes = new Map<string, { terminate(): Promise<unknown> }>();
  return {
    running: () => [...sandboxes.keys()],
    async createWebView(moxelId: string) {
      const [{ Worker }, { runInNewContext }] = await Promise.all([import('node:worker_threads'), import('node:vm')]);
      // The script becomes a string literal, and the indirect eval runs it in the global scope,
      // after the prelude has set the globals.
      const worker = new Worker(`${PRELUDE}(0, eval)(${JSON.stringify(getSandboxScript())});`, { eval: true });
      sandboxes.set(moxelId, worker);
      let listener: Listener | undefined;
      // The first message only shows that the script has started; the listener never gets it.
      await new Promise((resolve, reject) => {
        worker.once('message', resolve);
        worker.once('error', reject);
      });
      worker.on('message', (text) => listener?.(text));
      return {
        // The injected script runs in a new context, where `hearWallet` is the one global added.
        injectScript: (script: string) => {
          runInNewContext(script, { hearWallet: (text: string) => worker.postMessage(text) });
        },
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

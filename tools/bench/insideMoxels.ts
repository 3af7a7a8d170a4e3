/*
 * Measures two ways of starting a sandboxed frame and puts both functions on the global object, so
 * that code outside the bundle can call them by name. Both open an iframe and wait for the first
 * message from it. The bare one ends there, while the other takes a port from that message, builds
 * a web view around it and lets an execution service run the source and pass it one request.
 */
import { Messenger } from '@nembra/controller-host';
import { type SandboxWebView, WebViewExecutionService } from '@nembra/moxel-controller';
import { createSandboxPage } from '@nembra/moxel-sandbox';
import { DEFAULT_ENDOWMENTS } from '@nembra/moxel-utils';
import { withPageBridge } from '@nembra/page-bridge';

const MOXEL = 'npm:measured';

function openFrame(html: string, hear: (event: MessageEvent) => void): HTMLIFrameElement {
  const frame = document.createElement('iframe');
  frame.setAttribute('sandbox', 'allow-scripts');
  frame.srcdoc = html;
  const listen = (event: MessageEvent) => {
    // Messages of other frames reach the same window. They are skipped, and the listener stays
    // until its own frame speaks.
    if (event.source !== frame.contentWindow) return;
    removeEventListener('message', listen);
    hear(event);
  };
  addEventListener('message', listen);
  document.body.append(frame);
  return frame;
}

/** Returns the milliseconds until an empty frame has locked itself down. */
async function measureBare(lockdownScript: string): Promise<number> {
  const start = performance.now();
  const page = `<!doctype html><script>${lockdownScript}</script><script>
lockdown({ overrideTaming: 'severe', localeTaming: 'unsafe', consoleTaming: 'unsafe', reporting: 'none' });
parent.postMessage('locked', '*');</script>`;
  const frame = await new Promise<HTMLIFrameElement>((resolve) => {
    // `opened` is assigned by the time it is read, because a message event never arrives during
    // the call that creates the frame.
    const opened: HTMLIFrameElement = openFrame(page, () => resolve(opened));
  });
  const passed = performance.now() - start;
  frame.remove();
  return passed;
}

/** Returns the milliseconds from the request to a stopped Moxel until its answer. */
async function measureMoxel(sourceCode: string): Promise<number> {
  let frame: HTMLIFrameElement | undefined;
  const service = new WebViewExecutionService({
    messenger: new Messenger({ namespace: 'ExecutionService' }),
    setupMoxelProvider: () => undefined,
    createWebView: (_moxelId, options) =>
      new Promise<SandboxWebView>((resolve) => {
        frame = openFrame(withPageBridge(createSandboxPage(options)), ({ ports: [port] }) => {
          let listener: ((text: string) => void) | undefined;
          const webView: SandboxWebView = {
            injectScript: (script) => port!.postMessage({ kind: 'run', script }),
            registerMessageListener: (next) => {
              listener = next;
            },
            unregisterMessageListener: () => undefined,
          };
          // The first message with this kind comes before a listener is registered, so it counts
          // as the sign that the frame is ready. Later ones go to the listener.
          port!.onmessage = ({ data: { kind, data } }) => {
            if (kind !== 'message') return;
            if (listener) listener(data);
            else resolve(webView);
          };
        });
      }),
    removeWebView: () => frame?.remove(),
  });
  // Creating the frame and running the source both count. Terminating does not.
  const start = performance.now();
  await service.executeMoxel({ moxelId: MOXEL, sourceCode, endowments: [...DEFAULT_ENDOWMENTS] });
  const request = { method: 'hello', params: {} };
  await service.handleMoxelRequest(MOXEL, { origin: 'nembra', handler: 'onRpcRequest', request });
  const passed = performance.now() - start;
  await service.terminateMoxel(MOXEL);
  return passed;
}

Object.assign(globalThis, { measureBare, measureMoxel });

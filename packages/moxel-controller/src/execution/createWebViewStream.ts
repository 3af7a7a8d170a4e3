import { ObjectStream } from '@nembra/json-rpc-engine';
import { tryParseJson } from '@nembra/primitives';

/** What the service does with the hidden web view of one Moxel. */
export type SandboxWebView = {
  injectScript(script: string): void;
  registerMessageListener(listener: (text: string) => void): void;
  unregisterMessageListener(listener: (text: string) => void): void;
};

/** The messages of a sandbox page: written as a call of its one function, read from what it posts. */
export function createWebViewStream(webView: SandboxWebView): ObjectStream {
  const hear = (text: string) => {
    const message = tryParseJson(text);
    if (message !== undefined) stream.push(message);
  };
  const stream = new ObjectStream({
    // As a text in a text: an object literal would read a key "__proto__" as its prototype.
    write: (message) => webView.injectScript(`hearWallet(${JSON.stringify(JSON.stringify(message))});`),
    destroy: () => webView.unregisterMessageListener(hear),
  });
  webView.registerMessageListener(hear);
  return stream;
}

import { ObjectStream } from '@nembra/json-rpc-engine';
import { tryParseJson } from '@nembra/primitives';

/** The operations of a Moxel's hidden web view. */
export type SandboxWebView = {
  injectScript(script: string): void;
  registerMessageListener(listener: (text: string) => void): void;
  unregisterMessageListener(listener: (text: string) => void): void;
};

/**
 * The message stream to a sandbox page. The wallet writes by calling the page's `hearWallet`, and reads the messages
 * that the page posts.
 */
export function createWebViewStream(webView: SandboxWebView): ObjectStream {
  const hear = (text: string) => {
    const message = tryParseJson(text);
    if (message !== undefined) stream.push(message);
  };
  const stream = new ObjectStream({
    // Stringified twice, so that the page parses the JSON: in an object literal, a key "__proto__" would set the
    // prototype.
    write: (message) => webView.injectScript(`hearWallet(${JSON.stringify(JSON.stringify(message))});`),
    destroy: () => webView.unregisterMessageListener(hear),
  });
  webView.registerMessageListener(hear);
  return stream;
}

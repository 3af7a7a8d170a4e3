/** The one message that a page sends to the wallet's window. It carries the port over which all else is said. */
export const PAGE_BRIDGE_HELLO = 'page-bridge';

/**
 * A browser lets nobody into a frame or window of another origin, so a page of the local world does for the wallet what
 * a phone's web view would do to it. A port ends with its page: nothing that was meant for one reaches the next.
 * The page obeys only a wallet on this machine. A text has no origin and is framed by nobody but its maker.
 */
export const PAGE_BRIDGE_SCRIPT = `(function () {
  var isText = location.href === 'about:srcdoc';
  var isFramed = parent !== window;
  var wallet = isFramed ? parent : opener;
  if (!wallet) return;
  if (isFramed && !isText && !/^https?:\\/\\/(localhost|127\\.0\\.0\\.1)(:\\d+)?$/.test(location.ancestorOrigins[0])) return;

  var run = eval;
  var channel = new MessageChannel();
  var port = channel.port1;
  var allowedUrl;
  function tellOfPage(kind, replaces) {
    port.postMessage({ kind: kind, url: location.href, title: document.title, replaces: replaces });
  }
  wallet.postMessage('${PAGE_BRIDGE_HELLO}', '*', [channel.port2]);

  navigation.addEventListener('navigate', function (event) {
    var url = event.destination.url;
    var isNewPage = /^(push|replace)$/.test(event.navigationType) && !event.destination.sameDocument;
    if (!isNewPage || event.formData || url === allowedUrl || (!isFramed && /^https?:/.test(url))) return;
    event.preventDefault();
    port.postMessage({ kind: 'leaving', url: url });
  });
  // A window of its own stands for the phone's browser, which tells only where it is and where it leads.
  if (!isFramed) return tellOfPage('shown');

  window.ReactNativeWebView = {
    postMessage: function (data) { port.postMessage({ kind: 'message', data: data }); },
  };
  port.onmessage = function (event) {
    var command = event.data;
    if (command.kind === 'run') run(command.script);
    if (command.kind === 'message') dispatchEvent(new MessageEvent('message', { data: command.data }));
    if (command.kind === 'go') location.replace((allowedUrl = command.url));
    if (command.kind === 'reload') location.reload();
    if (command.kind === 'stop') stop();
  };
  var status = performance.getEntriesByType('navigation')[0]?.responseStatus;
  if (status >= 400) port.postMessage({ kind: 'httpError', url: location.href, statusCode: status });
  tellOfPage('shown');
  navigation.addEventListener('currententrychange', function (event) {
    tellOfPage('shown', event.navigationType === 'replace');
  });
  addEventListener('load', function () { tellOfPage('loaded'); });
  addEventListener('pagehide', function () { port.postMessage({ kind: 'gone' }); });
})();`;

/** The page with the bridge before all of its own scripts, and after its doctype, which has to stay first. */
export function withPageBridge(html: string): string {
  return html.replace(/^(\s*<!doctype[^>]*>)?/i, (doctype) => `${doctype}<script>${PAGE_BRIDGE_SCRIPT}</script>`);
}

/** The only message that a page posts to the wallet's window. It contains the port for everything else. */
export const PAGE_BRIDGE_HELLO = 'page-bridge';

/**
 * Browsers block access to frames and windows of another origin. So pages of the local back ends contain this script,
 * which does what a phone's web view would do to them. The port closes with its page, so that no message reaches the
 * next one. The page accepts only a wallet on this machine. A `srcdoc` page has no origin, but only its creator can
 * frame it.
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

/** Adds the bridge before all the page's own scripts, but after the doctype, which must come first. */
export function withPageBridge(html: string): string {
  return html.replace(/^(\s*<!doctype[^>]*>)?/i, (doctype) => `${doctype}<script>${PAGE_BRIDGE_SCRIPT}</script>`);
}

/** Message types that a page sends about itself. All other messages come from its provider. */
export const PageMessageType = {
  SCROLL_POSITION: 'SCROLL_POSITION',
  IFRAME_DETECTED: 'IFRAME_DETECTED',
  PAGE_ICON: 'PAGE_ICON',
} as const;
/**
 * Sent only by the script of `buildDocumentUrlForUrlBarScript`, not by `PAGE_SCRIPT`. The
 * `requestId` comes back with it, so an answer can be matched to its question.
 */
export const DOCUMENT_URL_FOR_URL_BAR = 'DOCUMENT_URL_FOR_URL_BAR';
/**
 * Sent by the `navigator.share` that `PAGE_SCRIPT` adds where the page has none. The ids count up
 * within a page: `share-1`, then `share-2`. The page's promise stays open until the script of
 * `buildWebShareResultScript` runs with the same id.
 */
export const WEB_SHARE_MESSAGE_TYPE = 'WEB_SHARE';
/**
 * Sent after a click on a download link whose address is a blob, a data URL or of the page's own
 * origin. The content is the base64 part of a data URL: `data:text/plain;base64,SGk=` gives
 * `SGk=`. The whole file travels in one message.
 */
export const WEB_DOWNLOAD_MESSAGE_TYPE = 'WEB_DOWNLOAD';

/** The page's global through which the result of a share comes back. */
const SHARE_RESULT = '__qxWebShareResult';

/** Asks the page for its address, because a page can change it without loading anything. */
export function buildDocumentUrlForUrlBarScript(requestId: number): string {
  // The address and title are read when the script runs. Without the web view's bridge it ends
  // silently, so an answer is not certain. The closing `true;` gives the injected script a plain
  // value to end on.
  return `(function () {
  var view = window.ReactNativeWebView;
  if (!view) return;
  view.postMessage(JSON.stringify({
    type: '${DOCUMENT_URL_FOR_URL_BAR}',
    payload: { requestId: ${JSON.stringify(requestId)}, url: location.href, title: document.title }
  }));
})();
true;`;
}

/** An Android web view reports that it has copied a picture although it has not. */
export function buildWebClipboardPolyfillScript(enabled = false): string {
  // Has no effect in the page, so a caller can inject the result in either case. It does not undo
  // a replacement that is already in place.
  if (!enabled) return 'true;';
  // The native function is kept once, because on a second run `clipboard.write` is already the
  // replacement and would call itself without end. It is bound, since it fails when called without
  // its clipboard. One picture among the items rejects the whole write, even if there is text
  // beside it.
  return `(function () {
  var clipboard = navigator.clipboard;
  if (!clipboard || typeof clipboard.write !== 'function') return;
  if (!window.__qxNativeClipboardWrite) window.__qxNativeClipboardWrite = clipboard.write.bind(clipboard);
  clipboard.write = function (items) {
    var hasPicture = Array.prototype.some.call(items, function (item) {
      return Array.prototype.some.call(item.types, function (type) { return type.indexOf('image/') === 0; });
    });
    if (!hasPicture) return window.__qxNativeClipboardWrite(items);
    return Promise.reject(new DOMException('Image clipboard is not supported in this browser.', 'NotAllowedError'));
  };
})();
true;`;
}

/**
 * 'success' resolves the page's promise and ignores `message`; 'error' rejects it with an
 * `AbortError` that carries the message. The page forgets the id at the first result, so a second
 * one does nothing.
 */
export function buildWebShareResultScript(id: string, status: 'success' | 'error', message = ''): string {
  // `JSON.stringify` quotes and escapes each text, so a quotation mark in a message cannot end the
  // argument: `share-1` with 'success' passes `"share-1", "success", ""`. The condition covers a
  // page in which `PAGE_SCRIPT` has not run.
  return `if (window.${SHARE_RESULT}) window.${SHARE_RESULT}(${[id, status, message].map((text) => JSON.stringify(text)).join(', ')});
true;`;
}

/**
 * Reports to the tab what the web view does not: the scroll position, the page's icon, its frames, and what it wants
 * to share or save. The script may run several times in one page.
 */
export const PAGE_SCRIPT = `(function () {
  var view = window.ReactNativeWebView;
  if (!view || window.${SHARE_RESULT}) return;
  function tell(type, fields) { view.postMessage(JSON.stringify(Object.assign({ type: type }, fields))); }

  var isTold = false;
  addEventListener('scroll', function () {
    if (isTold) return;
    isTold = true;
    setTimeout(function () {
      isTold = false;
      tell('${PageMessageType.SCROLL_POSITION}', { payload: { scrollY: window.scrollY } });
    }, 100);
  }, { passive: true });

  var lastFrames = '';
  var lastIcon = '';
  function look() {
    var urls = Array.prototype.map.call(document.querySelectorAll('iframe[src]'), function (frame) { return frame.src; });
    if (urls.length && urls.join() !== lastFrames) tell('${PageMessageType.IFRAME_DETECTED}', { iframeUrls: urls.slice(0, 50) });
    lastFrames = urls.join();
    var link = document.querySelector('link[rel~="icon"], link[rel="apple-touch-icon"]');
    if (link && link.href !== lastIcon) tell('${PageMessageType.PAGE_ICON}', { payload: { url: (lastIcon = link.href) } });
  }
  var timer;
  function lookSoon() {
    clearTimeout(timer);
    timer = setTimeout(look, 300);
  }
  function begin() {
    lookSoon();
    new MutationObserver(lookSoon).observe(document.documentElement, { childList: true, subtree: true });
  }
  if (document.documentElement) begin();
  else addEventListener('DOMContentLoaded', begin);

  var waiting = {};
  var lastShare = 0;
  Object.defineProperty(window, '${SHARE_RESULT}', {
    value: function (id, status, message) {
      var share = waiting[id];
      delete waiting[id];
      if (!share) return;
      if (status === 'success') share.resolve();
      else share.reject(new DOMException(message, 'AbortError'));
    }
  });
  if (!navigator.share) {
    navigator.share = function (data) {
      return new Promise(function (resolve, reject) {
        var id = 'share-' + (lastShare += 1);
        waiting[id] = { resolve: resolve, reject: reject };
        var payload = { id: id, title: data && data.title, text: data && data.text, url: data && data.url };
        tell('${WEB_SHARE_MESSAGE_TYPE}', { payload: payload });
      });
    };
  }

  // The phone would fetch a file without a question, and only one that has an address on the network.
  addEventListener('click', function (event) {
    var link = event.target && event.target.closest && event.target.closest('a[download]');
    if (!link || !(/^(blob|data):/.test(link.href) || link.origin === location.origin)) return;
    event.preventDefault();
    fetch(link.href).then(function (answer) { return answer.blob(); }).then(function (blob) {
      var reader = new FileReader();
      reader.onload = function () {
        var content = String(reader.result).split(',')[1] || '';
        tell('${WEB_DOWNLOAD_MESSAGE_TYPE}', { payload: { name: link.download || link.pathname.split('/').pop(), mimeType: blob.type, content: content } });
      };
      reader.readAsDataURL(blob);
    });
  }, true);
})();`;

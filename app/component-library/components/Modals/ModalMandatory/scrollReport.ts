export const WEBVIEW_SCROLL_END_EVENT = 'end';
export const WEBVIEW_SCROLL_NOT_END_EVENT = '!end';

/**
 * Runs in the page, and reports after every change whether its end is visible. A page that fits on the screen is at its
 * end.
 */
export const SCROLL_REPORT_SCRIPT = `(function () {
  // A page that is still arriving is short, and would count as read.
  if (document.readyState !== 'complete') return;
  function report() {
    var isAtEnd = window.scrollY + window.innerHeight >= document.documentElement.scrollHeight - 8;
    window.ReactNativeWebView.postMessage(isAtEnd ? '${WEBVIEW_SCROLL_END_EVENT}' : '${WEBVIEW_SCROLL_NOT_END_EVENT}');
  }
  window.addEventListener('scroll', report);
  new ResizeObserver(report).observe(document.documentElement);
})(); true;`;

export const SCROLL_TO_END_SCRIPT = 'window.scrollTo({ top: document.documentElement.scrollHeight }); true;';

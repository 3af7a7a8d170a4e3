/*
 * Offers the browser the same names as the phone's entry, with the iframe view and without
 * `clearCookies`.
 */
import type { WebViews } from './types';

export {
  NO_ORIGIN,
  type WebViewError,
  type WebViewHandle,
  type WebViewMessage,
  type WebViewPage,
  type WebViewProps,
  type WebViewSource,
  type WebViews,
} from './types';
export { WebView } from './WebView.web';

export const webViews: WebViews = { showsEverySite: false };

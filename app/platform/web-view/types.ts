import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** The origin of a text, or of a sender that an old phone cannot identify. Never grant a permission to it. */
export const NO_ORIGIN = 'null';

export type WebViewSource =
  /** An http or https URL. A changed `attempt` opens it again, even if the page has navigated elsewhere. */
  | { url: string; attempt?: number }
  /** The app's own page. It shares no storage with other pages, and ends with the error "left" if it navigates. */
  | { html: string };

export type WebViewPage = {
  url: string;
  origin: string;
  /** Chosen by the page, so do not trust it. */
  title: string;
  canGoBack: boolean;
  canGoForward: boolean;
  /**
   * In the browser, only texts and pages of the local back ends accept scripts and send messages. For other pages, only
   * the URL that was opened is known.
   */
  takesScripts: boolean;
};

/**
 * A message that a page has sent with `window.ReactNativeWebView.postMessage`. The channel sets the origin, not the
 * page.
 */
export type WebViewMessage = { data: string; origin: string };

export type WebViewError = {
  /** failed: the page could not be loaded. crashed: the page's process has ended. left: a text has navigated. */
  code: 'failed' | 'crashed' | 'left';
  /** The URL that could not be loaded. */
  url?: string;
  /** True if the host name is unknown. A browser cannot detect this. */
  isUnknownName?: boolean;
};

export type WebViewProps = {
  /** A change opens the new source, unless the web view is already at that URL. */
  source: WebViewSource;
  /** For sites that support only some browsers. In the browser it has no effect. */
  userAgent?: string;
  /**
   * Runs in every page as early as possible, which may be after the page's own scripts, and again when the page has
   * loaded.
   */
  injectedScript?: string;
  /**
   * Receives messages from the shown page's origin only, not from foreign frames or earlier pages. A frame with the
   * page's own origin can count as the page. Without this prop, pages cannot send messages.
   */
  onMessage?(message: WebViewMessage): void;
  /**
   * Called for every URL, including the first and possibly twice for the same one. A URL that is not http or https is
   * never loaded, whatever the answer, and may come from any frame. For a form's POST, a step in the history, and on a
   * busy phone for any page, the call may come after the page has loaded: if it is rejected then, the page is hidden,
   * its messages are ignored, and the view leaves it.
   */
  shouldLoad?(url: string): boolean;
  /**
   * Lets the page use the camera if the user allows it. On Android every page may ask, and the user decides for each
   * origin.
   */
  usesCamera?: boolean;
  /** Called when a page has loaded or has changed its URL, but not for a text. */
  onNavigate?(page: WebViewPage): void;
  /** May also be called just before `onError`. */
  onLoadEnd?(page: WebViewPage): void;
  /** Called if the page has an HTTP status of 400 or more. Its content is still shown. */
  onHttpError?(error: { url: string; statusCode: number }): void;
  onError?(error: WebViewError): void;
  /** Shown until the page has rendered; white by default. */
  backgroundColor?: string;
  /** By default, the view fills its parent. */
  style?: StyleProp<ViewStyle>;
  testID?: string;
  ref?: Ref<WebViewHandle>;
};

/**
 * Scripts and messages are dropped if the page no longer has the given origin when they arrive. A text's origin is
 * `NO_ORIGIN`.
 */
export type WebViewHandle = {
  injectScript(script: string, origin: string): void;
  /** The page receives it as a "message" event of its window. */
  postMessage(data: string, origin: string): void;
  goBack(): void;
  goForward(): void;
  reload(): void;
  stopLoading(): void;
};

export type WebViews = {
  /**
   * False in the browser, where many sites do not allow frames. Pages that are only read open in a browser tab there.
   */
  showsEverySite: boolean;
  /** Logs the user out of all pages. Absent in the browser, where the app has no access to other sites' cookies. */
  clearCookies?(): Promise<void>;
};

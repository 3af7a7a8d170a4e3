import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** The origin of a text, and of a sender whom an old phone cannot name. Grant nothing by it. */
export const NO_ORIGIN = 'null';

export type WebViewSource =
  /** An http or https address. Another `attempt` opens it again, wherever its page has led since. */
  | { url: string; attempt?: number }
  /** The app's own page. It shares no storage with any other, and ends with the error "left" if it navigates. */
  | { html: string };

export type WebViewPage = {
  url: string;
  origin: string;
  /** The page's own claim. */
  title: string;
  canGoBack: boolean;
  canGoForward: boolean;
  /**
   * In a browser only texts and the local world's pages take scripts and send messages. Of any other, all that is known
   * is the address at which it was opened.
   */
  takesScripts: boolean;
};

/** What a page has passed to `window.ReactNativeWebView.postMessage`. The origin is told by the channel. */
export type WebViewMessage = { data: string; origin: string };

export type WebViewError = {
  /** failed: no page came. crashed: the page's process has ended. left: a text navigated. */
  code: 'failed' | 'crashed' | 'left';
  /** Of the page that did not come. */
  url?: string;
  /** Nobody knows the site's name. A browser cannot tell that. */
  isUnknownName?: boolean;
};

export type WebViewProps = {
  /** A change opens the new source; the address at which the web view already is, is not loaded again. */
  source: WebViewSource;
  /** For a site that serves some browsers only. A browser keeps its own name. */
  userAgent?: string;
  /** Runs in every page as early as can be, which may be after the page's own scripts, and again when it has loaded. */
  injectedScript?: string;
  /**
   * Hears the origin of the page that is shown, and no other: no foreign frame inside it, no page before it. A frame of
   * the page's own origin can count as the page. Without it a page has nobody to speak to.
   */
  onMessage?(message: WebViewMessage): void;
  /**
   * Asked for every address, the first included. One that is not http or https is never loaded, whatever the answer, and
   * may come from any frame. A form's POST, a step in the history, and on a busy phone any page, can be asked about only
   * once it has arrived: refused then, it is hidden, not heard, and left. The same address may be asked about twice.
   */
  shouldLoad?(url: string): boolean;
  /** The page may use the camera, once the user allows it. On Android every page may ask, each origin for itself. */
  usesCamera?: boolean;
  /** A page has arrived, or has changed its address. Not for a text. */
  onNavigate?(page: WebViewPage): void;
  /** May also come just before `onError`. */
  onLoadEnd?(page: WebViewPage): void;
  /** The page itself came with a status of 400 or more. What came with it is shown. */
  onHttpError?(error: { url: string; statusCode: number }): void;
  onError?(error: WebViewError): void;
  /** Stands there until a page has drawn itself. White unless told otherwise. */
  backgroundColor?: string;
  /** It fills its parent unless told otherwise. */
  style?: StyleProp<ViewStyle>;
  testID?: string;
  ref?: Ref<WebViewHandle>;
};

/** What is meant for one origin is dropped if the page has another by the time it arrives. A text's is `NO_ORIGIN`. */
export type WebViewHandle = {
  injectScript(script: string, origin: string): void;
  /** The page hears it as a "message" event of its window. */
  postMessage(data: string, origin: string): void;
  goBack(): void;
  goForward(): void;
  reload(): void;
  stopLoading(): void;
};

export type WebViews = {
  /** Not in a browser, where many sites refuse to be framed: a page that is only to be read opens in a tab there. */
  showsEverySite: boolean;
  /** Makes all pages forget who was signed in to them. Absent in a browser, where they are none of the app's. */
  clearCookies?(): Promise<void>;
};

import { PageGate, readWebAddress } from './PageGate';
import { NO_ORIGIN, type WebViewHandle, type WebViewPage, type WebViewSource } from './types';
import type { ChannelHost } from './useChannel';

export type NativeView = Pick<WebViewHandle, 'goBack' | 'goForward' | 'reload' | 'stopLoading'> & {
  injectJavaScript(script: string): void;
};

type NativePage = Pick<WebViewPage, 'url' | 'title' | 'canGoBack' | 'canGoForward'>;

/** Implements the web view's contract with the events of Android's web view. */
export class PhoneChannel {
  view: NativeView | null = null;
  readonly #gate: PageGate;
  #isText = false;

  /** `textOrigin` is a unique https origin for texts, which they need to use WebCrypto. */
  constructor(
    private readonly host: ChannelHost,
    readonly textOrigin: string,
  ) {
    this.#gate = new PageGate(host.getProps);
  }

  readonly handle: WebViewHandle = {
    injectScript: (script, origin) => {
      const target = this.#isText && origin === NO_ORIGIN ? this.textOrigin : origin;
      // The page may change before the script runs, so the script checks the origin itself.
      if (target !== this.#gate.origin) return;
      this.view?.injectJavaScript(`if (location.origin === ${JSON.stringify(target)}) {\n${script}\n}\ntrue;`);
    },
    postMessage: (data, origin) =>
      this.handle.injectScript(
        `dispatchEvent(new MessageEvent('message', { data: ${JSON.stringify(data)} }));`,
        origin,
      ),
    goBack: () => this.view?.goBack(),
    goForward: () => this.view?.goForward(),
    reload: () => this.view?.reload(),
    stopLoading: () => this.view?.stopLoading(),
  };

  open(source: WebViewSource): boolean {
    if ('url' in source && !this.#gate.mayLoad(source.url)) return false;
    if (this.#isText) this.#gate.origin = undefined;
    this.#isText = 'html' in source;
    if (this.#isText) {
      this.#gate.origin = this.textOrigin;
      this.host.setHidden(false);
    }
    return true;
  }

  /**
   * Android does not call this for a POST, and loads the page anyway if the answer takes longer than a quarter of a
   * second.
   */
  mayLoad(url: string): boolean {
    if (!this.#isText) return this.#gate.mayLoad(url);
    this.#endText();
    return false;
  }

  /** Opens a link for a new window in this view. Links of a text are ignored. */
  openHere(url: string): void {
    if (!this.#isText && readWebAddress(url))
      this.view?.injectJavaScript(`location.href = ${JSON.stringify(url)};\ntrue;`);
  }

  arrive(page: NativePage): void {
    if (this.#isText) {
      // The text itself is reported with its base URL, or with one that is not a web address.
      if ((readWebAddress(page.url)?.origin ?? this.textOrigin) !== this.textOrigin) this.#endText();
      return;
    }
    const isAdmitted = this.#gate.admit(page.url);
    this.host.setHidden(!isAdmitted);
    if (isAdmitted) {
      this.host.getProps().onNavigate?.(this.#describe(page));
      return;
    }
    this.view?.stopLoading();
    if (page.canGoBack) this.view?.goBack();
  }

  finish(page: NativePage): void {
    const { origin } = this.#gate;
    const isShown = this.#isText || readWebAddress(page.url)?.origin === origin;
    if (origin && isShown) this.host.getProps().onLoadEnd?.(this.#describe(page));
  }

  /**
   * Handles a message of the bridge, which every frame can call. `url` is only the origin of the calling frame. Web
   * views from before 2020 report the full URL of the top page instead, whichever frame called.
   */
  hear({ data, url }: { data: unknown; url: string }): void {
    const { origin } = this.#gate;
    if (!origin || typeof data !== 'string') return;
    // Old phones report a text with a URL that is not a web address. Do not accept "null": any page can create a
    // sandboxed frame with that origin.
    const isOwnText = this.#isText && /^(about|data):/.test(url);
    if (readWebAddress(url)?.origin !== origin && !isOwnText) return;
    this.host.getProps().onMessage?.({ data, origin: url === origin && !this.#isText ? origin : NO_ORIGIN });
  }

  #endText(): void {
    if (!this.#gate.origin) return;
    this.#gate.origin = undefined;
    this.view?.stopLoading();
    this.host.setHidden(true);
    this.host.getProps().onError?.({ code: 'left' });
  }

  #describe({ url, title, canGoBack, canGoForward }: NativePage): WebViewPage {
    const origin = (!this.#isText && this.#gate.origin) || NO_ORIGIN;
    return { url, origin, title, canGoBack, canGoForward, takesScripts: true };
  }
}

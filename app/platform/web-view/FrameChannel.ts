import { PAGE_BRIDGE_HELLO, type PageCommand, type PageReport, readPageReport } from '@nembra/page-bridge';
import { FrameHistory } from './FrameHistory';
import { PageGate, readWebAddress } from './PageGate';
import { NO_ORIGIN, type WebViewHandle, type WebViewSource } from './types';
import type { ChannelHost } from './useChannel';

/** A page's greeting can arrive after its frame's "load" event, so wait this long for it. */
const GREETING_WAIT_MS = 300;

/** The connection to one page in the frame, from its greeting until it is left. */
type Line = { port: MessagePort; origin: string; url?: string };

/** Exchanges messages with pages in a frame that contain the page bridge. */
export class FrameChannel {
  frame: HTMLIFrameElement | null = null;
  readonly #gate: PageGate;
  readonly #history = new FrameHistory();
  #line: Line | undefined;
  #isText = false;
  /** The frame of the page before a text. It stays until the next render, and its page can still send a greeting. */
  #frameBeforeText: HTMLIFrameElement | null = null;
  #hasGreeted = false;
  #askedUrl = '';
  #greetingTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly host: ChannelHost) {
    // Reject pages of the wallet's own origin: they could access the wallet.
    const shouldLoad = (url: string) =>
      (host.getProps().shouldLoad?.(url) ?? true) && readWebAddress(url)?.origin !== location.origin;
    this.#gate = new PageGate(() => ({ shouldLoad }));
  }

  readonly handle: WebViewHandle = {
    injectScript: (script, origin) => this.#sendTo(origin, { kind: 'run', script }),
    postMessage: (data, origin) => this.#sendTo(origin, { kind: 'message', data }),
    goBack: () => this.#step(-1),
    goForward: () => this.#step(1),
    reload: () => {
      if (this.#line) this.#send({ kind: 'reload' });
      else this.#step(0);
    },
    stopLoading: () => this.#send({ kind: 'stop' }),
  };

  open(source: WebViewSource): boolean {
    if ('url' in source && (source.url === this.#line?.url || !this.#gate.mayLoad(source.url))) return false;
    this.#hangUp();
    this.#isText = 'html' in source;
    this.#frameBeforeText = this.#isText ? this.frame : null;
    this.#hasGreeted = false;
    this.#askedUrl = 'url' in source ? source.url : '';
    this.host.setHidden(false);
    // The frame's `src` does not follow its navigation, so set it again to reload the same URL.
    if (this.frame?.getAttribute('src') === this.#askedUrl) this.frame.src = this.#askedUrl;
    return true;
  }

  /** Starts listening for pages. Returns a function that stops it. */
  listen(): () => void {
    const greet = ({ source, origin, data, ports: [port] }: MessageEvent) => {
      if (!source || source !== this.frame?.contentWindow || data !== PAGE_BRIDGE_HELLO || !port) return;
      if (this.frame === this.#frameBeforeText) return;
      // A text and any page that it navigates to both lack an origin. So only the first greeting is accepted as the
      // text's.
      if (this.#isText && this.#hasGreeted) return this.#endText();
      this.#hangUp();
      this.#hasGreeted = true;
      const line = { port, origin };
      this.#line = line;
      port.onmessage = (event) => this.#hear(line, readPageReport(event.data));
    };
    addEventListener('message', greet);
    return () => {
      removeEventListener('message', greet);
      this.#hangUp();
    };
  }

  /** Called when the frame has loaded a page, which may lack the page bridge. */
  onFrameLoad(): void {
    if (this.#isText) return;
    clearTimeout(this.#greetingTimer);
    const url = this.#askedUrl;
    this.#greetingTimer = setTimeout(async () => {
      if (this.#line) return;
      const isThere = await isAnswering(url);
      if (this.#line || url !== this.#askedUrl) return;
      this.#history.arrive(this.#askedUrl);
      this.host.setHidden(false);
      const page = {
        url: this.#askedUrl,
        origin: NO_ORIGIN,
        title: '',
        ...this.#history.abilities,
        takesScripts: false,
      };
      if (!isThere) return this.host.getProps().onError?.({ code: 'failed', url });
      this.host.getProps().onNavigate?.(page);
      this.host.getProps().onLoadEnd?.(page);
    }, GREETING_WAIT_MS);
  }

  #hear(line: Line, report: PageReport | undefined): void {
    if (!report || line !== this.#line) return;
    const props = this.host.getProps();
    if (report.kind === 'gone') {
      if (this.#isText) this.#endText();
      else this.#hangUp();
    } else if (report.kind === 'message') {
      if (this.#gate.origin === line.origin) props.onMessage?.({ data: report.data, origin: line.origin });
    } else if (report.kind === 'leaving') {
      if (!this.#gate.mayLoad(report.url)) return;
      this.#askedUrl = report.url;
      this.#send({ kind: 'go', url: report.url });
    } else if (this.#isText || readWebAddress(report.url)?.origin === line.origin) {
      // Accept only URLs of the page's own origin, as for a real page.
      if (report.kind === 'httpError') props.onHttpError?.({ url: report.url, statusCode: report.statusCode });
      else this.#follow(line, report);
    }
  }

  #follow(line: Line, report: Extract<PageReport, { title: string }>): void {
    const { kind, url, title } = report;
    const { injectedScript, onNavigate, onLoadEnd } = this.host.getProps();
    const isFirst = line.url === undefined;
    line.url = url;
    if (this.#isText) this.#gate.origin = NO_ORIGIN;
    else if (kind === 'shown') this.host.setHidden(!this.#gate.admit(url));

    if (this.#gate.origin !== line.origin) {
      if (kind === 'shown') this.#step(0);
      return;
    }
    if (report.kind === 'shown' && !this.#isText) this.#history.arrive(url, report.replaces);
    const page = { url, origin: line.origin, title, ...this.#history.abilities, takesScripts: true };
    if (injectedScript && (isFirst || kind === 'loaded')) this.#send({ kind: 'run', script: injectedScript });
    if (kind === 'loaded') onLoadEnd?.(page);
    else if (!this.#isText) onNavigate?.(page);
  }

  #step(by: number): void {
    const url = this.#isText ? undefined : this.#history.step(by);
    if (url === undefined) return;
    this.#askedUrl = url;
    this.frame?.contentWindow?.location.replace(url);
  }

  #sendTo(origin: string, command: PageCommand): void {
    if (origin === this.#gate.origin) this.#send(command);
  }

  #send(command: PageCommand): void {
    this.#line?.port.postMessage(command);
  }

  #endText(): void {
    this.#hangUp();
    this.host.setHidden(true);
    this.host.getProps().onError?.({ code: 'left' });
  }

  #hangUp(): void {
    clearTimeout(this.#greetingTimer);
    this.#line?.port.close();
    this.#line = undefined;
    this.#gate.origin = undefined;
  }
}

/** Checks whether a site responds: if a page fails to load, the browser shows its own error page without an event. */
function isAnswering(url: string): Promise<boolean> {
  return fetch(url, { mode: 'no-cors', credentials: 'omit', cache: 'no-store' }).then(
    () => true,
    () => false,
  );
}

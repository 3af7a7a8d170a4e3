import { PAGE_BRIDGE_HELLO, type PageCommand, type PageReport, readPageReport } from '@nembra/page-bridge';
import { FrameHistory } from './FrameHistory';
import { PageGate, readWebAddress } from './PageGate';
import { NO_ORIGIN, type WebViewHandle, type WebViewSource } from './types';
import type { ChannelHost } from './useChannel';

/** A page's greeting and its frame's "load" travel by different ways, and a small page's can change places. */
const GREETING_WAIT_MS = 300;

/** One page in the frame, from its greeting until it goes. */
type Line = { port: MessagePort; origin: string; url?: string };

/** Speaks with the pages in a frame that carry the page bridge. */
export class FrameChannel {
  frame: HTMLIFrameElement | null = null;
  readonly #gate: PageGate;
  readonly #history = new FrameHistory();
  #line: Line | undefined;
  #isText = false;
  /** A text gets a new frame only with the next drawing. Until then the page before it is still there, and can greet. */
  #frameBeforeText: HTMLIFrameElement | null = null;
  #hasGreeted = false;
  #askedUrl = '';
  #greetingTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly host: ChannelHost) {
    // A page of the wallet's own origin could reach into the wallet.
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
    // The frame keeps the address that it was given, wherever its pages have led since.
    if (this.frame?.getAttribute('src') === this.#askedUrl) this.frame.src = this.#askedUrl;
    return true;
  }

  /** Returns the way to stop. */
  listen(): () => void {
    const greet = ({ source, origin, data, ports: [port] }: MessageEvent) => {
      if (!source || source !== this.frame?.contentWindow || data !== PAGE_BRIDGE_HELLO || !port) return;
      if (this.frame === this.#frameBeforeText) return;
      // Whatever a text navigates to is without an origin, like the text: only the first greeting is the text's.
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

  /** The frame has loaded something, which may be a page that says nothing. */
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
      // Like a real page, it can name any address of its own origin, and none of another.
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

/** A browser shows its own page in the place of one that did not come, and tells nobody. */
function isAnswering(url: string): Promise<boolean> {
  return fetch(url, { mode: 'no-cors', credentials: 'omit', cache: 'no-store' }).then(
    () => true,
    () => false,
  );
}

import type { ProviderMessage } from '@nembra/page-provider';
import { BackgroundBridge, type PortWindow } from '~/core/BackgroundBridge';
import { EngineHolder } from '~/core/Engine/holder';
import { getRpcMethodMiddleware, MESSAGE_TYPE } from '~/core/RPCMethods';
import { AppLogger } from '~/util/logger';

type Text = { current: string | undefined };

export type PageChannelHost = {
  webview: PortWindow;
  /** The current page, which each request shows to the user. */
  page: { url: Text; title: Text; icon: Text };
  /** Whether the user can see the page. */
  isTabActive(): boolean;
};

/** Connects a tab's page with the wallet. Each origin has its own bridge, which ends when the user leaves the page. */
export class PageChannel {
  #bridge: BackgroundBridge | undefined;
  #origin: string | undefined;
  #messenger: unknown;
  #hasBegun = false;

  constructor(private readonly host: PageChannelHost) {}

  /** Call this when a page has loaded. A page without an origin cannot talk to the wallet. */
  open(origin: string | undefined): void {
    if (origin === this.#origin && this.#isAlive()) return;
    this.close();
    this.#origin = origin;
    if (origin && EngineHolder.isRunning) this.#connect(origin);
  }

  /** Handles a message of the page; `origin` is the one that the web view reports. */
  hear(message: ProviderMessage, origin: string): void {
    if (origin !== this.#origin) return;
    // Every page's provider starts with this question, so an earlier page of the same origin is gone.
    const isBeginning = isStateQuestion(message);
    if (isBeginning && this.#hasBegun) this.close();
    // The wallet was restarted, and the new Engine does not know the old bridge.
    if (!this.#isAlive()) this.open(origin);
    this.#hasBegun ||= isBeginning;
    this.#bridge?.onMessage(message);
  }

  /** Call this when another tab opens: requests of this page must not cover it. */
  hide(): void {
    this.#bridge?.withdrawRequests();
  }

  /** Withdraws what the page has asked of the user. */
  close(): void {
    this.#bridge?.onDisconnect();
    this.#bridge = undefined;
    this.#origin = undefined;
    this.#hasBegun = false;
  }

  #isAlive(): boolean {
    return this.#bridge !== undefined && EngineHolder.isRunning && this.#messenger === EngineHolder.controllerMessenger;
  }

  #connect(origin: string): void {
    const { webview, page, isTabActive } = this.host;
    try {
      this.#bridge = new BackgroundBridge({
        url: origin,
        webview,
        isTabActive,
        getRpcMethodMiddleware: ({ getProviderState }) =>
          getRpcMethodMiddleware({ hostname: origin, getProviderState, ...page, analytics: {} }),
      });
      this.#messenger = EngineHolder.controllerMessenger;
    } catch (error) {
      AppLogger.error(error, 'A page could not be connected');
    }
  }
}

function isStateQuestion({ data }: ProviderMessage): boolean {
  return (data as { method?: unknown } | null | undefined)?.method === MESSAGE_TYPE.GET_PROVIDER_STATE;
}

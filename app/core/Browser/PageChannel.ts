import type { ProviderMessage } from '@nembra/page-provider';
import { BackgroundBridge, type PortWindow } from '~/core/BackgroundBridge';
import { EngineHolder } from '~/core/Engine/holder';
import { getRpcMethodMiddleware, MESSAGE_TYPE } from '~/core/RPCMethods';
import { AppLogger } from '~/util/logger';

type Text = { current: string | undefined };

export type PageChannelHost = {
  webview: PortWindow;
  /** The page as it is now, which each request shows to the user. */
  page: { url: Text; title: Text; icon: Text };
  /** Whether the user can see the page. */
  isTabActive(): boolean;
};

/** A tab's way between its page and the wallet. Each origin has a bridge of its own, which ends when the page leaves. */
export class PageChannel {
  #bridge: BackgroundBridge | undefined;
  #origin: string | undefined;
  #messenger: unknown;
  #hasBegun = false;

  constructor(private readonly host: PageChannelHost) {}

  /** A page has arrived. Without an origin it has nothing to say to the wallet. */
  open(origin: string | undefined): void {
    if (origin === this.#origin && this.#isAlive()) return;
    this.close();
    this.#origin = origin;
    if (origin && EngineHolder.isRunning) this.#connect(origin);
  }

  /** Takes what the page has posted, from the origin that the web view has seen. */
  hear(message: ProviderMessage, origin: string): void {
    if (origin !== this.#origin) return;
    // With this question the provider of every page begins. A page before it at the same origin is gone.
    const isBeginning = isStateQuestion(message);
    if (isBeginning && this.#hasBegun) this.close();
    // The wallet has been started anew, and hears nothing of what its predecessor was told.
    if (!this.#isAlive()) this.open(origin);
    this.#hasBegun ||= isBeginning;
    this.#bridge?.onMessage(message);
  }

  /** Another tab is open now: what this page has asked must not stand before it. */
  hide(): void {
    this.#bridge?.withdrawRequests();
  }

  /** What the page has asked of the user is withdrawn. */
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

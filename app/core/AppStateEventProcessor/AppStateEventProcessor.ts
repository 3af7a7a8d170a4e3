import { checkForDeeplink } from '~/actions/user';
import { SOCIAL_LOGIN_RETURN_URL } from '~/constants/deeplinks';
import { ReduxService } from '~/core/redux/ReduxService';
import { links } from '~/platform/links';
import { AppLogger } from '~/util/logger';

/** Receives the links that open the app, and keeps the last one in memory until the wallet can handle it. */
class AppStateEventProcessorClass {
  /** The link that still has to be handled, and where it came from. */
  pendingDeeplink: string | undefined;
  pendingDeeplinkSource: string | undefined;
  /** The last link that arrived, handled or not. */
  currentDeeplink: string | undefined;
  #stop: (() => void) | undefined;
  #isWindowNew = false;

  start(): void {
    if (this.#stop) return;
    this.#stop = links.subscribe((url) => this.setCurrentDeeplink(url));
    this.#takeInitialLink(undefined);
  }

  noteNewWindow(): void {
    this.#isWindowNew = true;
  }

  /**
   * Handles the link that opened a new window while the wallet ran on. A window that is only redrawn after an error is
   * skipped, or its link would be handled twice.
   */
  followNewWindow(): void {
    if (this.#isWindowNew) this.#takeInitialLink(this.currentDeeplink);
  }

  stop(): void {
    this.#stop?.();
    this.#stop = undefined;
  }

  /** Queues a link for handling; `source` is one of the known origins of links. */
  setCurrentDeeplink(url: string, source?: string): void {
    // This link carries the code of a social login, which has its own listener. The code is useless after a restart.
    if (url.startsWith(SOCIAL_LOGIN_RETURN_URL)) return;
    this.currentDeeplink = url;
    this.pendingDeeplink = url;
    this.pendingDeeplinkSource = source;
    ReduxService.store.dispatch(checkForDeeplink());
  }

  clearPendingDeeplink(): void {
    this.pendingDeeplink = undefined;
    this.pendingDeeplinkSource = undefined;
  }

  #takeInitialLink(last: string | undefined): void {
    this.#isWindowNew = false;
    links.getInitialUrl().then(
      // A link that has arrived meanwhile is newer and is kept.
      (url) => url && this.currentDeeplink === last && this.setCurrentDeeplink(url),
      (error) => AppLogger.error(error, 'The link that started the app could not be read'),
    );
  }
}

export const AppStateEventProcessor = new AppStateEventProcessorClass();

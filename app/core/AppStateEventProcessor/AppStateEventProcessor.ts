import { checkForDeeplink } from '~/actions/user';
import { SOCIAL_LOGIN_RETURN_URL } from '~/constants/deeplinks';
import { ReduxService } from '~/core/redux/ReduxService';
import { links } from '~/platform/links';
import { AppLogger } from '~/util/logger';

/** Takes the links that reach the app and keeps the last one until the wallet can handle it. In memory only. */
class AppStateEventProcessorClass {
  /** The link that still waits, and where it came from. */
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
   * Another window can have been opened by a link of its own, while the wallet ran on. One that is only drawn again, after
   * an error, would ask for the same once more.
   */
  followNewWindow(): void {
    if (this.#isWindowNew) this.#takeInitialLink(this.currentDeeplink);
  }

  stop(): void {
    this.#stop?.();
    this.#stop = undefined;
  }

  /** Takes a link from wherever it comes; `source` is one of the origins of links. */
  setCurrentDeeplink(url: string, source?: string): void {
    // It carries the code of a login, which has its own listener. After a restart nobody can use it any more.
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
      // A link that has arrived meanwhile is the newer one.
      (url) => url && this.currentDeeplink === last && this.setCurrentDeeplink(url),
      (error) => AppLogger.error(error, 'The link that started the app could not be read'),
    );
  }
}

export const AppStateEventProcessor = new AppStateEventProcessorClass();

import type { LinkAction } from '~/constants/deeplinks';
import type { Table } from '~/util/tables';
import type { DeeplinkUrlParams } from './extractURLParams';

declare module '~/util/tables' {
  interface Hubs {
    links: LinkTables;
  }
}

export type LinkTables = {
  /** What links can open. An action without a table entry is shown as unsupported. */
  actions: Table<LinkHandler, LinkAction>;
};

export type LinkHandler = {
  /** Completes the sentence "This link opens …" in the question whether to follow the link. */
  destination(): string;
  /**
   * Set this if the opened screen asks the user itself before it changes anything: the question about the link is then
   * skipped. A function decides for each link.
   */
  asksAgain?: boolean | ((link: Pick<OpenedLink, 'actionPath' | 'params'>) => boolean);
  /**
   * Opens a screen and fills it in after the user has agreed. Any stranger can write a link, so nothing may be paid,
   * signed, connected or changed here.
   */
  open(link: OpenedLink): unknown;
};

export type OpenedLink = {
  /** The link converted to a universal link, whatever its scheme was. */
  url: string;
  /** The path after the action, with the query. */
  actionPath: string;
  urlObj: URL;
  params: DeeplinkUrlParams;
  /** One of `BuildConstants.DEEPLINKS`. */
  origin: string;
  /**
   * Opens a web address in the current tab in place of a new one. Set if a page of the wallet's browser opened the
   * link.
   */
  browserCallBack?: (url: string) => void;
  /**
   * For a handler that has waited for something: whether its screen may still open. Returns false if the user has
   * followed another link since. If the wallet is locked or shows a confirmation by now, it also returns false and the
   * link is opened again afterwards.
   */
  mayStillOpen(): boolean;
};

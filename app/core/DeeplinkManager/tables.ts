import type { LinkAction } from '~/constants/deeplinks';
import type { Table } from '~/util/tables';
import type { DeeplinkUrlParams } from './extractURLParams';

declare module '~/util/tables' {
  interface Hubs {
    links: LinkTables;
  }
}

export type LinkTables = {
  /** What links can open. An action without a line is shown as unsupported. */
  actions: Table<LinkHandler, LinkAction>;
};

export type LinkHandler = {
  /** Ends the sentence "This link opens …" for whoever is asked whether to follow the link. */
  destination(): string;
  /** What opens asks the user itself, and changes nothing before: nobody is asked twice. */
  asksAgain?: boolean;
  /**
   * Opens a screen and fills it in, after the user has agreed. Every word of the link is a stranger's: nothing is paid,
   * signed, connected or changed here.
   */
  open(link: OpenedLink): unknown;
};

export type OpenedLink = {
  /** The link as a universal link, whatever its scheme was. */
  url: string;
  /** What follows the action, with its query. */
  actionPath: string;
  urlObj: URL;
  params: DeeplinkUrlParams;
  /** One of `BuildConstants.DEEPLINKS`. */
  origin: string;
  /** Takes the address of a web page in the place of a new tab, where a page of the wallet's browser has opened the link. */
  browserCallBack?: (url: string) => void;
  /**
   * For a handler that has waited for something: whether its screen may still open. Not over a link that was followed
   * later; and where the wallet is locked or shows a confirmation by now, this link comes again afterwards.
   */
  mayStillOpen(): boolean;
};

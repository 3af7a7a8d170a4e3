import { isYoungerThan } from '@nembra/controller-host';
import type { ProviderMessage } from '@nembra/page-provider';
import {
  buildWebShareResultScript,
  DOCUMENT_URL_FOR_URL_BAR,
  PageMessageType,
  WEB_DOWNLOAD_MESSAGE_TYPE,
  WEB_SHARE_MESSAGE_TYPE,
} from '~/core/Browser';
import type { WebViewMessage } from '~/platform/web-view';
import { AppLogger } from '~/util/logger';
import {
  handleWebDownload,
  handleWebShare,
  WEB_DOWNLOAD_MAX_MESSAGE_LENGTH,
  WEB_SHARE_MAX_MESSAGE_LENGTH,
} from './handOver';

export const MAX_MESSAGE_LENGTH = 1_000_000;
/** How much of a share message that is too long is searched for its id. */
const HEAD_LENGTH = 1_000;

/** Limits how often errors are logged, or a page could fill the log with invalid messages. */
const LOG_PAUSE_MS = 60_000;
let lastLoggedAt = Number.NEGATIVE_INFINITY;

export type MessageHost = {
  /** The host name of the tab's page. */
  getSite(): string | undefined;
  /** Whether the user can see the page, so that it may ask something. */
  isInFront(): boolean;
  hear(message: ProviderMessage, origin: string): void;
  injectScript(script: string, origin: string): void;
  onScroll(scrollY: number): void;
  onFrames(urls: string[]): void;
  onDocumentUrl(payload: { requestId?: unknown; url?: unknown; title?: unknown }): void;
  onIcon(url: unknown): void;
};

type PageMessage = { type?: unknown; name?: unknown; payload?: Record<string, unknown>; iframeUrls?: unknown };

const startsAs = (data: string, type: string) => data.startsWith(`{"type":${JSON.stringify(type)}`);

/**
 * Handles a message posted by a page: the tab's own messages, and the requests to the wallet's provider. Never throws.
 */
export function onMessage({ data, origin }: WebViewMessage, host: MessageHost): void {
  try {
    const isShare = startsAs(data, WEB_SHARE_MESSAGE_TYPE);
    const limit = isShare
      ? WEB_SHARE_MAX_MESSAGE_LENGTH
      : startsAs(data, WEB_DOWNLOAD_MESSAGE_TYPE)
        ? WEB_DOWNLOAD_MAX_MESSAGE_LENGTH
        : MAX_MESSAGE_LENGTH;
    if (data.length > limit) {
      const id = isShare && /"id":"([^"\\]+)"/.exec(data.slice(0, HEAD_LENGTH))?.[1];
      if (id) host.injectScript(buildWebShareResultScript(id, 'error', 'Share data too large'), origin);
      return;
    }
    const message: unknown = JSON.parse(data);
    if (typeof message === 'object' && message !== null) dispatch(message, origin, host);
  } catch (error) {
    if (isYoungerThan(LOG_PAUSE_MS, lastLoggedAt)) return;
    lastLoggedAt = Date.now();
    // The message itself is not logged, because it may contain anything.
    AppLogger.error(error, `Browser::onMessage on ${host.getSite()}`);
  }
}

function dispatch(message: PageMessage, origin: string, host: MessageHost): void {
  const { type, name, payload = {}, iframeUrls } = message;
  const hasFrames = Array.isArray(iframeUrls) && iframeUrls.length > 0;
  if (type === PageMessageType.SCROLL_POSITION) host.onScroll(Number(payload.scrollY) || 0);
  else if (type === PageMessageType.IFRAME_DETECTED && hasFrames) {
    const urls = iframeUrls.filter((url): url is string => typeof url === 'string' && url.trim() !== '');
    if (urls.length > 0) host.onFrames(urls);
  } else if (type === DOCUMENT_URL_FOR_URL_BAR) host.onDocumentUrl(payload);
  else if (type === PageMessageType.PAGE_ICON) host.onIcon(payload.url);
  else if (type === WEB_SHARE_MESSAGE_TYPE) {
    if (!host.isInFront()) return;
    void handleWebShare(payload).then((result) => {
      if (typeof payload.id !== 'string' || !result) return;
      host.injectScript(buildWebShareResultScript(payload.id, result.status, result.message), origin);
    });
  } else if (type === WEB_DOWNLOAD_MESSAGE_TYPE) {
    if (host.isInFront()) handleWebDownload(payload, host.getSite() ?? '');
  } else if (typeof name === 'string' && name) host.hear(message as ProviderMessage, origin);
}

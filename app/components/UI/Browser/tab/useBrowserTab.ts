import { InpageBridgeWeb3 } from '@nembra/page-provider';
import { toErrorMessage } from '@nembra/primitives';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useSharedValue } from 'react-native-reanimated';
import { useDispatch } from 'react-redux';
import { addToWhitelist, storeFavicon } from '~/actions/browser';
import { trackErrorAsAnalytics } from '~/core/Analytics';
import {
  buildDocumentUrlForUrlBarScript,
  buildWebClipboardPolyfillScript,
  PAGE_SCRIPT,
  PageChannel,
} from '~/core/Browser';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { NO_ORIGIN, type WebViewHandle, type WebViewPage, type WebViewProps } from '~/platform/web-view';
import { selectPreferences } from '~/selectors/preferencesController';
import { getHost, getMaskedUrl, getOrigin, readSiteAddress } from '~/util/browser';
import { isEnsName } from '~/util/ens';
import { AppLogger } from '~/util/logger';
import { ConnectionType } from '../types';
import { decideNavigation, type NavigationHost } from './decideNavigation';
import { isBrowserInFront } from './isBrowserInFront';
import { isKnownPhishingSite } from './isKnownPhishingSite';
import { isSharedOrigin } from './isSharedOrigin';
import { type MessageHost, onMessage } from './onMessage';
import { IPFS_GATEWAY_DISABLED_ERROR, resolveEnsContent } from './resolveEnsContent';

export type TabProblem = {
  /**
   * `name`: the ENS name has no page. `names`: it could not be resolved. `ipfs`: the user has switched the gateway off.
   */
  kind: 'failed' | 'crashed' | 'phishing' | 'ipfs' | 'name' | 'names';
  url: string;
  isUnknownName?: boolean;
  /** The page that contained the phishing page in a frame. */
  around?: string;
};

export type TabReports = {
  /** Stores the tab's present page. */
  reportTabUrl(id: number, page: { url: string; title?: string }): void;
  recordVisit(page: { name: string; url: string }): void;
};

type BrowserTabOptions = TabReports & { id: number; url: string | undefined; isActive: boolean };

const INJECTED_SCRIPT = [InpageBridgeWeb3, PAGE_SCRIPT, buildWebClipboardPolyfillScript(true)].join('\n');

/** A page in its web view, with its connection to the wallet. */
export function useBrowserTab({ id, url, isActive, reportTabUrl, recordVisit }: BrowserTabOptions) {
  const dispatch = useDispatch();
  const view = useRef<WebViewHandle>(null);
  const [source, setSource] = useState<{ url: string; attempt: number }>();
  /** The page that is actually loaded. */
  const [page, setPage] = useState<WebViewPage>();
  const pageBefore = useRef<WebViewPage>(undefined);
  /** True after a page has failed to load, when the web view shows neither the old nor the new page. */
  const isGone = useRef(false);
  const [problem, setProblem] = useState<TabProblem>();
  const [isLoading, setLoading] = useState(false);
  /** Changed to create a new web view after the page's process has crashed. */
  const [viewKey, setViewKey] = useState(0);
  /** The scroll position, for the gestures over the page. */
  const scrollOffset = useSharedValue(0);
  const [resolvedEnsNames] = useState(() => new Map<string, string>());
  /** The title, address and icon that the page reports about itself, for the wallet's dialogs. */
  const [words] = useState(() => createWords(url));
  const injectScript = (script: string, origin: string) => view.current?.injectScript(script, origin);
  const isInFront = () => ReduxService.store.getState().browser.activeTab === id && isBrowserInFront();
  const [channel] = useState(() => new PageChannel({ webview: { injectScript }, page: words, isTabActive: isInFront }));
  useEffect(() => () => channel.close(), [channel]);
  useEffect(() => {
    if (!isActive) channel.hide();
  }, [isActive, channel]);

  function stopAt(trouble: TabProblem): void {
    setLoading(false);
    setProblem(trouble);
  }

  /** The addresses of the page's frames, as reported by the page. */
  const frames = useRef<string[]>([]);
  /** Closes the page and clears its history if it is a phishing page or contains one. */
  function endTrap(): void {
    const trap = page && [page.url, ...frames.current].find(isKnownPhishingSite);
    if (!trap) return;
    channel.close();
    setSource(undefined);
    setPage(undefined);
    pageBefore.current = undefined;
    stopAt({ kind: 'phishing', url: trap, around: page.url });
  }

  // An outdated phishing list is updated, which may end after the page has loaded.
  const checkAgain = useEffectEvent(endTrap);
  const origin = page?.origin;
  useEffect(() => {
    const list = EngineHolder.context.PhishingController.maybeUpdateState();
    if (origin) list.then(() => checkAgain()).catch((error) => AppLogger.error(error, 'A page could not be checked'));
  }, [origin]);

  const latestOpening = useRef(0);
  async function openPage(next: string): Promise<void> {
    const opening = ++latestOpening.current;
    setProblem(undefined);
    setLoading(true);
    const site = readSiteAddress(next);
    let target: string | undefined = next;
    if (site && isEnsName(site.hostname)) {
      try {
        const found = await resolveEnsContent(site);
        if (found) resolvedEnsNames.set(site.hostname, found.id);
        target = found?.url;
      } catch (error) {
        if (opening !== latestOpening.current) return;
        stopAt({ kind: reportEnsFailure(error), url: next });
        return;
      }
      // The user has opened another page meanwhile.
      if (opening !== latestOpening.current) return;
    }
    if (target) return setSource((last) => ({ url: target, attempt: (last?.attempt ?? 0) + 1 }));
    stopAt({ kind: 'name', url: next });
  }

  // The tab's stored address follows its page. Any other address was set from outside, and must be opened.
  const reported = useRef<string>(undefined);
  const follow = useEffectEvent((next: string) => {
    if (next === reported.current) return;
    reported.current = next;
    void openPage(next);
  });
  const [hasBeenActive, setHasBeenActive] = useState(isActive);
  if (isActive && !hasBeenActive) setHasBeenActive(true);
  useEffect(() => {
    if (url && hasBeenActive) follow(url);
  }, [url, hasBeenActive]);

  /** Stores the tab's present page, and adds it to the history. */
  function applyLoadedPage({ url: loadedUrl, title: fullTitle }: Pick<WebViewPage, 'url' | 'title'>): void {
    const title = cutTitle(fullTitle);
    const kept = getKeptUrl(loadedUrl, resolvedEnsNames);
    if (kept === reported.current && (!title || title === words.title.current)) return;
    reported.current = kept;
    words.title.current = title;
    reportTabUrl(id, { url: kept, title });
    recordVisit({ url: kept, name: title });
  }

  const navigationHost: Omit<NavigationHost, 'showIpfsBanner'> = {
    isInFront,
    isIpfsPage(next) {
      const { ipfsGateway } = selectPreferences(ReduxService.store.getState());
      return (ipfsGateway !== '' && next.startsWith(ipfsGateway)) || getMaskedUrl(next, resolvedEnsNames) !== next;
    },
    openPage: (next) => void openPage(next),
    warnOfPhishing: (trap) => stopAt({ kind: 'phishing', url: trap }),
  };

  const askedForAddress = useRef<number>(undefined);
  const messageHost = (pageOrigin: string): MessageHost => ({
    getSite: () => getHost(pageOrigin),
    isInFront,
    hear: (message, origin) => channel.hear(message, origin),
    injectScript,
    onScroll: (offset) => scrollOffset.set(offset),
    onFrames(urls) {
      frames.current = urls;
      endTrap();
    },
    onDocumentUrl({ requestId, url: documentUrl, title }) {
      // Unrequested messages are ignored, or a page could fill the history with invented addresses.
      if (askedForAddress.current === undefined || requestId !== askedForAddress.current) return;
      askedForAddress.current = undefined;
      // The page reports this itself, so it is only accepted for the page's own origin.
      if (typeof documentUrl !== 'string' || typeof title !== 'string' || getOrigin(documentUrl) !== pageOrigin) return;
      words.url.current = documentUrl;
      applyLoadedPage({ url: documentUrl, title });
    },
    onIcon(icon) {
      if (
        typeof icon !== 'string' ||
        icon === words.icon.current ||
        !icon.startsWith('https:') ||
        icon.length > MAX_ICON_LENGTH
      )
        return;
      words.icon.current = icon;
      dispatch(storeFavicon({ origin: pageOrigin, url: icon }));
    },
  });

  const webViewProps: Omit<WebViewProps, 'source'> = {
    ref: view,
    injectedScript: INJECTED_SCRIPT,
    shouldLoad(next) {
      const opening = latestOpening.current;
      const showIpfsBanner = () => stopAt({ kind: 'ipfs', url: next });
      const isAllowed = decideNavigation({ url: next }, { ...navigationHost, showIpfsBanner });
      // Nothing loads now, unless another address is opened instead.
      if (!isAllowed && opening === latestOpening.current) setLoading(false);
      return isAllowed;
    },
    onNavigate(next) {
      isGone.current = false;
      channel.open(getSpeaker(next));
      if (next.origin !== page?.origin) {
        words.icon.current = undefined;
        frames.current = [];
      }
      if (next.url !== page?.url) {
        pageBefore.current = page;
        scrollOffset.set(0);
      }
      words.url.current = next.url;
      setProblem(undefined);
      setPage(next);
    },
    onLoadEnd(next) {
      setLoading(false);
      setPage(next);
      applyLoadedPage(next);
    },
    onError({ code, url: failedUrl = words.url.current ?? '', isUnknownName }) {
      channel.close();
      isGone.current = true;
      // The address bar keeps showing the last page that was loaded.
      if (code === 'failed' && page?.url === failedUrl) setPage(pageBefore.current);
      stopAt({ kind: code === 'crashed' ? 'crashed' : 'failed', url: failedUrl, isUnknownName });
    },
    onMessage: (message) => onMessage(message, messageHost(message.origin)),
  };

  function retry(): void {
    if (problem && !['failed', 'crashed'].includes(problem.kind)) return void openPage(problem.around ?? problem.url);
    setProblem(undefined);
    setLoading(true);
    if (problem?.kind === 'crashed') setViewKey((key) => key + 1);
    else view.current?.reload();
  }

  /** Returns to the page before the problem. */
  function leaveProblem(): void {
    setProblem(undefined);
    if (isGone.current) view.current?.goBack();
  }

  function continueAnyway(): void {
    const origin = problem && getOrigin(problem.url);
    if (!origin) return;
    dispatch(addToWhitelist(origin));
    void openPage(problem.around ?? problem.url);
  }

  function turnOnGateway(): void {
    EngineHolder.context.PreferencesController.setIsIpfsGatewayEnabled(true);
    retry();
  }

  /** Asks the page for its address, which it can change without loading anything. */
  function askForAddress(): void {
    if (!page?.takesScripts) return;
    askedForAddress.current = Date.now();
    injectScript(buildDocumentUrlForUrlBarScript(askedForAddress.current), page.origin);
  }

  return {
    view,
    viewKey,
    source,
    page,
    /** The site that is connected to the wallet, if any. */
    speaker: page && getSpeaker(page),
    /** The address and title under which the page is stored. */
    kept: page && { url: getKeptUrl(page.url, resolvedEnsNames), title: cutTitle(page.title) },
    problem,
    isLoading,
    scrollOffset,
    connectionType: page ? getConnectionType(page) : ConnectionType.UNKNOWN,
    askForAddress,
    openPage,
    retry,
    leaveProblem,
    continueAnyway,
    turnOnGateway,
    webViewProps,
  };
}

const MAX_ICON_LENGTH = 2_000;

// The page chooses both texts, and the wallet stores them, so their length is limited.
const MAX_TITLE_LENGTH = 200;
const MAX_ADDRESS_LENGTH = 4_000;
const cutTitle = (title: string) => title.slice(0, MAX_TITLE_LENGTH);
function getKeptUrl(url: string, names: ReadonlyMap<string, string>): string {
  const masked = getMaskedUrl(url, names);
  return masked.length > MAX_ADDRESS_LENGTH ? `${getOrigin(masked)}/` : masked;
}

const getSpeaker = ({ takesScripts, origin }: WebViewPage) =>
  takesScripts && origin !== NO_ORIGIN && !isSharedOrigin(origin) ? origin : undefined;
const getConnectionType = ({ url }: WebViewPage) =>
  url.startsWith('https:') ? ConnectionType.SECURE : ConnectionType.UNSECURE;

const createWords = (url: string | undefined): Record<'url' | 'title' | 'icon', { current: string | undefined }> => ({
  url: { current: url },
  title: { current: undefined },
  icon: { current: undefined },
});

function reportEnsFailure(error: unknown): 'ipfs' | 'names' {
  const message = toErrorMessage(error);
  if (message === IPFS_GATEWAY_DISABLED_ERROR) return 'ipfs';
  void trackErrorAsAnalytics('Browser: Failed to resolve ENS name', message);
  AppLogger.error(error, 'Failed to resolve ENS name');
  return 'names';
}

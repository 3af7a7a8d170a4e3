import { InpageBridgeWeb3 } from '@nembra/page-provider';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useDispatch } from 'react-redux';
import { addToWhitelist, storeFavicon } from '~/actions/browser';
import { buildWebClipboardPolyfillScript, PAGE_SCRIPT, PageChannel } from '~/core/Browser';
import { ReduxService } from '~/core/redux/ReduxService';
import { NO_ORIGIN, type WebViewHandle, type WebViewPage, type WebViewProps } from '~/platform/web-view';
import { getHost, getOrigin } from '~/util/browser';
import { ConnectionType } from '../types';
import { decideNavigation } from './decideNavigation';
import { isBrowserInFront } from './isBrowserInFront';
import { isKnownPhishingSite } from './isKnownPhishingSite';
import { onMessage } from './onMessage';

export type TabProblem = { kind: 'failed' | 'crashed' | 'phishing' | 'ipfs'; url: string };

export type TabReports = {
  /** Keeps where the tab is. */
  reportTabUrl(id: number, page: { url: string; title?: string }): void;
  recordVisit(page: { name: string; url: string }): void;
};

type BrowserTabOptions = TabReports & { id: number; url: string | undefined; isActive: boolean };

const INJECTED_SCRIPT = [InpageBridgeWeb3, PAGE_SCRIPT, buildWebClipboardPolyfillScript(true)].join('\n');

/** A page in its web view, with the page's way to the wallet. */
export function useBrowserTab({ id, url, isActive, reportTabUrl, recordVisit }: BrowserTabOptions) {
  const dispatch = useDispatch();
  const view = useRef<WebViewHandle>(null);
  const [source, setSource] = useState<{ url: string; attempt: number }>();
  const [page, setPage] = useState<WebViewPage>();
  const [problem, setProblem] = useState<TabProblem>();
  const [isLoading, setLoading] = useState(false);
  const [connectionType, setConnectionType] = useState<ConnectionType>(ConnectionType.UNKNOWN);
  /** A page whose process has ended needs a new web view. */
  const [viewKey, setViewKey] = useState(0);
  /** What the page says of itself, for those who are asked something by it. */
  const [words] = useState(() => ({
    url: { current: url },
    title: { current: '' as string | undefined },
    icon: { current: undefined as string | undefined },
  }));
  const pageBefore = useRef<WebViewPage>(undefined);
  const injectScript = (script: string, origin: string) => view.current?.injectScript(script, origin);
  const [channel] = useState(
    () =>
      new PageChannel({
        webview: { injectScript },
        page: words,
        isTabActive: () => ReduxService.store.getState().browser.activeTab === id && isBrowserInFront(),
      }),
  );
  useEffect(() => () => channel.close(), [channel]);

  function openPage(next: string): void {
    setProblem(undefined);
    setLoading(true);
    setSource((last) => ({ url: next, attempt: (last?.attempt ?? 0) + 1 }));
  }

  // The tab's address follows its page. Any other has been asked for from outside.
  const reported = useRef<string>(undefined);
  const follow = useEffectEvent((next: string) => {
    if (next === reported.current) return;
    reported.current = next;
    openPage(next);
  });
  const [hasBeenActive, setHasBeenActive] = useState(isActive);
  if (isActive && !hasBeenActive) setHasBeenActive(true);
  useEffect(() => {
    if (url && hasBeenActive) follow(url);
  }, [url, hasBeenActive]);

  function applyLoadedPage(next: WebViewPage): void {
    const isNew = next.url !== words.url.current || reported.current !== next.url;
    const isRenamed = next.title !== '' && next.title !== words.title.current;
    if (isNew || next.title) words.title.current = next.title;
    words.url.current = next.url;
    setPage(next);
    if (!isNew && !isRenamed) return;
    reported.current = next.url;
    reportTabUrl(id, { url: next.url, title: next.title });
    recordVisit({ url: next.url, name: next.title });
  }

  const webViewProps: Omit<WebViewProps, 'source'> = {
    ref: view,
    injectedScript: INJECTED_SCRIPT,
    shouldLoad: (next) =>
      decideNavigation(
        { url: next },
        {
          isIpfsPage: () => false,
          showIpfsBanner: () => setProblem({ kind: 'ipfs', url: next }),
          openPage,
          warnOfPhishing: (site) => setProblem({ kind: 'phishing', url: site }),
        },
      ),
    onNavigate(next) {
      channel.open(next.takesScripts && next.origin !== NO_ORIGIN ? next.origin : undefined);
      if (next.origin !== page?.origin) words.icon.current = undefined;
      if (next.url !== page?.url) pageBefore.current = page;
      words.url.current = next.url;
      setConnectionType(next.url.startsWith('https:') ? ConnectionType.SECURE : ConnectionType.UNSECURE);
      setProblem(undefined);
      setPage(next);
    },
    onLoadEnd(next) {
      setLoading(false);
      applyLoadedPage(next);
    },
    onError({ code }) {
      channel.close();
      setLoading(false);
      const failedUrl = words.url.current ?? source?.url ?? '';
      // The bar goes on naming the last page that was really there.
      if (code === 'failed') setPage(pageBefore.current);
      setProblem({ kind: code === 'crashed' ? 'crashed' : 'failed', url: failedUrl });
    },
    onMessage: (message) =>
      onMessage(message, {
        getSite: () => getHost(words.url.current ?? ''),
        hear: (heard, origin) => channel.hear(heard, origin),
        injectScript,
        onScroll: () => undefined,
        onFrames(urls) {
          const trap = urls.find(isKnownPhishingSite);
          if (trap) setProblem({ kind: 'phishing', url: trap });
        },
        onDocumentUrl: () => undefined,
        onIcon(icon) {
          if (typeof icon !== 'string' || !/^https:/.test(icon) || icon.length > 2000) return;
          words.icon.current = icon;
          dispatch(storeFavicon({ origin: message.origin, url: icon }));
        },
      }),
  };

  function retry(): void {
    setProblem(undefined);
    setLoading(true);
    if (problem?.kind === 'crashed') setViewKey((key) => key + 1);
    else view.current?.reload();
  }

  /** Shows again what was there before the trouble. */
  function leaveProblem(): void {
    setProblem(undefined);
    if (problem?.kind === 'failed') view.current?.goBack();
  }

  function continueAnyway(): void {
    const origin = problem && getOrigin(problem.url);
    if (!origin) return;
    dispatch(addToWhitelist(origin));
    openPage(problem.url);
  }

  return {
    view,
    viewKey,
    source,
    page,
    problem,
    isLoading,
    connectionType,
    openPage,
    retry,
    leaveProblem,
    continueAnyway,
    webViewProps,
  };
}

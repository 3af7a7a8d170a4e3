import { BannerAlert, Spinner, useTailwind } from '@nembra/design-system';
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelector } from 'react-redux';
import { BuildConstants } from '~/constants/BuildConstants';
import { useBackButton } from '~/hooks/useBackButton';
import { strings } from '~/locales/i18n';
import { WebView } from '~/platform/web-view';
import { selectSearchEngine } from '~/selectors/browser';
import { getHost, toPageUrl } from '~/util/browser';
import { GestureWebViewWrapper } from '../gestures/GestureWebViewWrapper';
import { SearchView } from '../search/SearchView';
import { BrowserViewSelectorsIDs } from '../testIds';
import { BrowserUrlBar } from '../urlBar/BrowserUrlBar';
import { UrlInput } from '../urlBar/UrlInput';
import { useOpenPermissions } from '../urlBar/useOpenPermissions';
import { PageProblem } from './PageProblem';
import { type TabReports, useBrowserTab } from './useBrowserTab';

export type PageControls = {
  canGoBack: boolean;
  canGoForward: boolean;
  goBack(): void;
  goForward(): void;
  /** Undefined if there is nothing to reload. */
  reload?(): void;
  page?: { url: string; title: string };
};

type BrowserTabProps = TabReports & {
  id: number;
  url: string | undefined;
  isActive: boolean;
  onClose(): void;
  drawControls(controls: PageControls): ReactNode;
};

/** The height of the status bar on other screens. */
const STATUS_LINE = 36;

/** One page with its address bar. It stays loaded while hidden, but can then not ask the user anything. */
export function BrowserTab({ id, url, isActive, onClose, drawControls, ...reports }: BrowserTabProps) {
  const tw = useTailwind();
  const { top } = useSafeAreaInsets();
  const tab = useBrowserTab({ id, url, isActive, ...reports });
  const { view, source, page, kept, problem, isLoading, openPage, leaveProblem, webViewProps } = tab;
  const { account, openPermissions } = useOpenPermissions(tab.speaker);
  const host = page && getHost(page.takesScripts ? page.origin : page.url);

  /** The typed text; undefined while the address bar is not being edited. */
  const [typed, setTyped] = useState<string>();
  const isTypedAnew = typed !== kept?.url;
  const searchEngine = useSelector(selectSearchEngine);

  function submit(): void {
    const next = toPageUrl(typed ?? '', searchEngine);
    if (next) load(next);
    else setTyped(undefined);
  }
  function load(next: string): void {
    setTyped(undefined);
    void openPage(next);
  }
  function edit(): void {
    setTyped(kept?.url ?? '');
    tab.askForAddress();
  }

  const canGoBack = problem ? page !== undefined : (page?.canGoBack ?? false);
  const goBack = () => (problem ? leaveProblem() : view.current?.goBack());
  // The phone's Back button first moves through the page's history.
  const latestBack = useRef((): boolean => false);
  useLayoutEffect(() => {
    latestBack.current = () => {
      if (typed !== undefined) setTyped(undefined);
      else if (canGoBack) goBack();
      return typed !== undefined || canGoBack;
    };
  });
  // A stable function: the latest subscriber gets the Back button first, so subscribing again would put this one ahead
  // of a sheet over the page.
  const [onBack] = useState(() => () => latestBack.current());
  useBackButton(isActive ? onBack : undefined);

  return (
    <View
      style={[tw('flex-1 bg-default'), { paddingTop: Math.max(top, STATUS_LINE) }, !isActive && { display: 'none' }]}
    >
      {!isActive ? null : typed === undefined ? (
        <BrowserUrlBar
          host={host}
          connectionType={tab.connectionType}
          account={account}
          onClose={onClose}
          onEdit={edit}
          onPressAccount={openPermissions}
        />
      ) : (
        <UrlInput text={typed} onChangeText={setTyped} onSubmit={submit} onCancel={() => setTyped(undefined)} />
      )}
      <View style={tw('flex-1')}>
        {page && !tab.speaker && !problem ? (
          <BannerAlert
            severity="info"
            description={strings(page.takesScripts ? 'browser.shared_address' : 'browser.no_provider')}
            twClassName="mx-4 my-2"
          />
        ) : null}
        {source ? (
          <View style={problem ? { display: 'none' } : { flex: 1 }}>
            <GestureWebViewWrapper
              scrollOffset={tab.scrollOffset}
              canGoBack={page?.canGoBack ?? false}
              canGoForward={page?.canGoForward ?? false}
              onGoBack={() => view.current?.goBack()}
              onGoForward={() => view.current?.goForward()}
              onReload={tab.retry}
            >
              <WebView
                {...webViewProps}
                key={tab.viewKey}
                source={source}
                testID={isActive ? BrowserViewSelectorsIDs.BROWSER_WEBVIEW_ID : undefined}
              />
            </GestureWebViewWrapper>
          </View>
        ) : null}
        {problem ? (
          <PageProblem
            problem={problem}
            onRetry={tab.retry}
            onGoBack={page && leaveProblem}
            onGoHome={() => openPage(BuildConstants.HOMEPAGE_URL)}
            onContinue={tab.continueAnyway}
            onTurnOnGateway={tab.turnOnGateway}
          />
        ) : null}
        {typed === undefined ? null : <SearchView typed={isTypedAnew ? typed : ''} onSelect={load} />}
        {isLoading && !problem && typed === undefined ? (
          <View pointerEvents="none" style={tw('absolute left-0 right-0 top-4 items-center')}>
            <Spinner />
          </View>
        ) : null}
      </View>
      {isActive
        ? drawControls({
            canGoBack,
            canGoForward: page?.canGoForward ?? false,
            goBack,
            goForward: () => view.current?.goForward(),
            reload: source && tab.retry,
            page: problem ? undefined : kept,
          })
        : null}
    </View>
  );
}

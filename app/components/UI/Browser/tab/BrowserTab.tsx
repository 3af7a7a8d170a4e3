import { BannerAlert, Spinner, useTailwind } from '@nembra/design-system';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelector } from 'react-redux';
import { BuildConstants } from '~/constants/BuildConstants';
import { strings } from '~/locales/i18n';
import { WebView } from '~/platform/web-view';
import { selectSearchEngine } from '~/selectors/browser';
import { getHost, toPageUrl } from '~/util/browser';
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
  /** Absent where there is nothing to load again. */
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

/** One page and whose it is. Out of sight it lives on, but can ask the user nothing. */
export function BrowserTab({ id, url, isActive, onClose, drawControls, ...reports }: BrowserTabProps) {
  const tw = useTailwind();
  const { top } = useSafeAreaInsets();
  const tab = useBrowserTab({ id, url, isActive, ...reports });
  const { view, source, page, problem, isLoading, openPage, leaveProblem, webViewProps } = tab;
  const { account, openPermissions } = useOpenPermissions(page?.takesScripts ? page.origin : undefined);
  const host = page && getHost(page.takesScripts ? page.origin : page.url);

  /** Absent while nobody types. */
  const [typed, setTyped] = useState<string>();
  const searchEngine = useSelector(selectSearchEngine);

  function submit(): void {
    const next = toPageUrl(typed ?? '', searchEngine);
    setTyped(undefined);
    if (next) openPage(next);
  }

  return (
    <View style={[tw('flex-1 bg-default'), { paddingTop: top }, !isActive && { display: 'none' }]}>
      {typed === undefined ? (
        <BrowserUrlBar
          host={host}
          connectionType={tab.connectionType}
          account={account}
          onClose={onClose}
          onEdit={() => setTyped(page?.url ?? '')}
          onPressAccount={openPermissions}
        />
      ) : (
        <UrlInput text={typed} onChangeText={setTyped} onSubmit={submit} onCancel={() => setTyped(undefined)} />
      )}
      <View style={tw('flex-1')}>
        {page && !page.takesScripts && !problem ? (
          <BannerAlert severity="info" description={strings('browser.no_provider')} twClassName="mx-4 my-2" />
        ) : null}
        {source ? (
          <WebView
            {...webViewProps}
            key={tab.viewKey}
            source={source}
            testID={BrowserViewSelectorsIDs.BROWSER_WEBVIEW_ID}
            style={problem ? { display: 'none' } : undefined}
          />
        ) : null}
        {problem ? (
          <PageProblem
            problem={problem}
            onRetry={tab.retry}
            onGoBack={page && leaveProblem}
            onGoHome={() => openPage(BuildConstants.HOMEPAGE_URL)}
            onContinue={tab.continueAnyway}
          />
        ) : null}
        {isLoading && !problem ? (
          <View pointerEvents="none" style={tw('absolute left-0 right-0 top-4 items-center')}>
            <Spinner />
          </View>
        ) : null}
      </View>
      {drawControls({
        canGoBack: (page?.canGoBack ?? false) || problem !== undefined,
        canGoForward: page?.canGoForward ?? false,
        goBack: () => (problem ? leaveProblem() : view.current?.goBack()),
        goForward: () => view.current?.goForward(),
        reload: source && tab.retry,
        page: page && !problem ? { url: page.url, title: page.title } : undefined,
      })}
    </View>
  );
}

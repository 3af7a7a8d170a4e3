import { useTailwind } from '@nembra/design-system';
import { useNavigation, useRoute } from '@react-navigation/native';
import { memo, useEffect, useEffectEvent } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { addToHistory, updateTab } from '~/actions/browser';
import { EngineHolder } from '~/core/Engine/holder';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { getActiveTabUrl } from '~/selectors/browser';
import { isDeepEqual } from '~/util/isDeepEqual';
import { BrowserBottomBar } from './BrowserBottomBar';
import { MAX_MOUNTED_TABS } from './constants';
import { BrowserTab } from './tab/BrowserTab';
import { getMountedTabIds } from './tabs/getMountedTabIds';
import { TabList } from './tabs/TabList';
import { useTabs } from './tabs/useTabs';
import { BrowserViewSelectorsIDs } from './testIds';
import { useAccountToast } from './useAccountToast';
import { useAddBookmark } from './useAddBookmark';

type BrowserParams = NonNullable<RouteParams[typeof RouteNames.BROWSER.VIEW]>;
type BrowserPureProps = { params: BrowserParams };

/** The browser's screen. A new route with the same contents draws nothing anew. */
export function MemoConnectedBrowser() {
  const { params = {} } = useRoute();
  return <BrowserPure params={params} />;
}

const BrowserPure = memo(
  function BrowserPure({ params }: BrowserPureProps) {
    const tw = useTailwind();
    const dispatch = useDispatch();
    const { goBack } = useNavigation();
    const manager = useTabs();
    const bookmarks = useAddBookmark();
    useAccountToast(useSelector(getActiveTabUrl));
    const { tabs, activeTabId, openTab } = manager;
    const mountedIds = getMountedTabIds(tabs, activeTabId, MAX_MOUNTED_TABS);

    const answerRoute = useEffectEvent(({ newTabUrl, timestamp, existingTabId, ...request }: BrowserParams) => {
      const active = tabs.find(({ id }) => id === activeTabId) ?? tabs[0];
      const existing = tabs.find(({ id }) => id === existingTabId);
      if (newTabUrl && timestamp) openTab(newTabUrl, request.linkType, { replaceActiveIfMax: request.fromTrending });
      else if (existing) void manager.activateTab(existing);
      else if (!active) openTab();
      else if (active.id !== activeTabId) void manager.activateTab(active);
      if (request.showTabsView && tabs.length > 0 && !newTabUrl && !existingTabId) void manager.showList();
    });
    useEffect(() => answerRoute(params), [params]);

    useEffect(() => {
      EngineHolder.context.PhishingController.maybeUpdateState().catch(() => undefined);
    }, []);

    return (
      <View testID={BrowserViewSelectorsIDs.BROWSER_SCREEN_ID} style={tw('flex-1 bg-default')}>
        <View ref={manager.stage} collapsable={false} style={[tw('flex-1'), manager.isListOpen && { display: 'none' }]}>
          {tabs
            .filter(({ id }) => mountedIds.has(id))
            .map(({ id, url }) => (
              <BrowserTab
                key={id}
                id={id}
                url={url}
                isActive={id === activeTabId}
                onClose={goBack}
                reportTabUrl={(tabId, data) => dispatch(updateTab(tabId, data))}
                recordVisit={(page) => dispatch(addToHistory(page))}
                drawControls={({ page, ...controls }) => (
                  <BrowserBottomBar
                    tabCount={tabs.length}
                    canGoBack={controls.canGoBack}
                    canGoForward={controls.canGoForward}
                    onGoBack={controls.goBack}
                    onGoForward={controls.goForward}
                    onReload={controls.reload}
                    isBookmarked={bookmarks.isBookmarked(page?.url)}
                    onBookmark={page && (() => bookmarks.toggle(page))}
                    onOpenTab={() => openTab()}
                    onShowTabs={manager.showList}
                  />
                )}
              />
            ))}
        </View>
        {manager.isListOpen ? <TabList {...manager} /> : null}
      </View>
    );
  },
  (before, after) => isDeepEqual(before, after),
);

/*
 * Draws the mounted tabs with their controls, or the tab list in their place. Route parameters
 * pass a deep comparison and reach an effect, which asks the tab manager to open, activate or list
 * tabs; the manager's state then decides what is drawn. Mounted tabs get no address until the
 * phishing list has answered or run out of time. Address changes and visits go back to the store
 * as dispatched actions.
 */
import { withTimeLimit } from '@nembra/controller-host';
import { useTailwind } from '@nembra/design-system';
import { useNavigation, useRoute } from '@react-navigation/native';
import { memo, useEffect, useEffectEvent, useState } from 'react';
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

const LIST_PATIENCE_MS = 2_000;

type BrowserParams = NonNullable<RouteParams[typeof RouteNames.BROWSER.VIEW]>;

/** The browser's screen. It does not re-render for a new route with the same parameters. */
export function MemoConnectedBrowser() {
  const { params = {} } = useRoute();
  return <BrowserPure params={params} />;
}

/**
 * The comparison keeps the old params object when a new one has equal contents, so the effect that
 * depends on params does not run again. To repeat a request, a caller must change a value, such as
 * the timestamp.
 */
const BrowserPure = memo(Browser, isDeepEqual);

function Browser({ params }: { params: BrowserParams }) {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const { goBack } = useNavigation();
  const manager = useTabs();
  const { tabs, activeTabId, openTab } = manager;
  const bookmarks = useAddBookmark();
  useAccountToast(useSelector(getActiveTabUrl));
  const mountedIds = getMountedTabIds(tabs, activeTabId, MAX_MOUNTED_TABS);
  const isReady = useKnownTraps();

  // As an effect event this reads the latest tabs without depending on them. If they were
  // dependencies, a change of tabs would replay the last route and could open its address again.
  const answerRoute = useEffectEvent(({ newTabUrl, timestamp, existingTabId, ...request }: BrowserParams) => {
    // Falls back to the first tab if the active id matches none, and is undefined if there are no
    // tabs.
    const active = tabs.find(({ id }) => id === activeTabId) ?? tabs[0];
    const existing = tabs.find(({ id }) => id === existingTabId);
    if (newTabUrl && timestamp) {
      openTab(newTabUrl, request.linkType, { replaceActiveIfMax: request.fromTrending });
      return;
    }
    // A tab named by the route wins. Otherwise an empty browser gets a new tab, and an active id
    // without a tab is replaced by the first tab's.
    if (existing) void manager.activateTab(existing);
    else if (!active) openTab();
    else if (active.id !== activeTabId) void manager.activateTab(active);
    // Uses the tab found before any was opened, so a browser that had no tabs shows its new tab
    // and not the list.
    if (request.showTabsView && active) void manager.showList();
  });
  useEffect(() => answerRoute(params), [params]);

  // An open list hides the pages by style and does not unmount them, so they need not load again
  // when it closes.
  return (
    <View testID={BrowserViewSelectorsIDs.BROWSER_SCREEN_ID} style={tw('flex-1 bg-default')}>
      <View ref={manager.stage} collapsable={false} style={[tw('flex-1'), manager.isListOpen && { display: 'none' }]}>
        {/* Always in the order of the tabs, because a web view that moves in the tree loads again. */}
        {tabs
          .filter(({ id }) => mountedIds.has(id))
          .map(({ id, url }) => (
            <BrowserTab
              key={id}
              id={id}
              url={isReady ? url : undefined}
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
      {manager.isListOpen ? <TabList {...manager} onLeave={goBack} /> : null}
    </View>
  );
}

/** Whether pages may load: true once the phishing list has loaded, or has taken too long. */
function useKnownTraps(): boolean {
  const [isAsked, setAsked] = useState(false);
  useEffect(() => {
    // A failed update becomes false, and the result is not read below: success, failure and
    // timeout all let pages load.
    const list = EngineHolder.context.PhishingController.maybeUpdateState().catch(() => false);
    void withTimeLimit(list, LIST_PATIENCE_MS, () => false).then(() => setAsked(true));
  }, []);
  return isAsked;
}

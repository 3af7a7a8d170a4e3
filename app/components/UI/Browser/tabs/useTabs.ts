/*
 * Joins two kinds of state: the tabs and the active id live in the Redux store, while the
 * thumbnails and the open state of the list are local to the component that calls the hook.
 * Actions dispatch to the store and then bring the local state in line. `showList` and
 * `activateTab` wait for `takePicture` first, since the page has to be on view to be captured.
 */
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { useSelector, useStore } from 'react-redux';
import { closeAllTabs, closeTab, createNewTab, setActiveTab, updateTab } from '~/actions/browser';
import { BuildConstants } from '~/constants/BuildConstants';
import { KestlyticsEvents } from '~/core/Analytics';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { viewPicture } from '~/platform/view-picture';
import { getActiveTabId, selectBrowserTabs } from '~/selectors/browser';
import type { AppStore } from '~/store/types';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { MAX_BROWSER_TABS } from '../constants';

/** Opens, changes and closes tabs. Their addresses are kept in the store, their thumbnails only while the app runs. */
export function useTabs() {
  const navigation = useNavigation<NavigationReference>();
  const store = useStore() as AppStore;
  const { trackEvent, createEventBuilder } = useAnalytics();
  const tabs = useSelector(selectBrowserTabs);
  const activeTabId = useSelector(getActiveTabId);
  const [isListOpen, setListOpen] = useState(false);
  /** The view that contains the active page. */
  const stage = useRef<View>(null);
  const [thumbnails, setThumbnails] = useState<Record<number, string>>({});

  /**
   * Returns whether there was room for another tab. If there was none, `replaceActiveIfMax` lets the page replace the
   * active one.
   */
  function openTab(url?: string, linkType?: string, { replaceActiveIfMax = false } = {}): boolean {
    // Read at the moment of the call, not from the last render, so that several calls in a row
    // each see the current number of tabs.
    const { browser } = store.getState();
    if (browser.tabs.length < MAX_BROWSER_TABS) {
      // With `||`, an empty address opens the homepage as well as a missing one.
      store.dispatch(createNewTab(url || BuildConstants.HOMEPAGE_URL, linkType));
    } else if (url && replaceActiveIfMax && browser.activeTab !== null) {
      // The number of tabs stays the same here, and the result is still true because the page has
      // found a place.
      store.dispatch(updateTab(browser.activeTab, { url }));
    } else {
      navigation.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: RouteNames.MODAL.MAX_BROWSER_TABS_MODAL });
      return false;
    }
    setListOpen(false);
    return true;
  }

  // Does nothing while the list is open, as the page is then not what the user sees. A failed
  // capture is only logged, so the switch that waits for it goes on.
  async function takePicture(): Promise<void> {
    if (activeTabId === null || !stage.current || isListOpen) return;
    try {
      const picture = await viewPicture.capture?.(stage.current);
      // The id is the one from the render that started the capture, so the picture is stored under
      // the right tab even if another becomes active meanwhile. The updater form keeps changes
      // made during the wait.
      if (picture) setThumbnails((others) => ({ ...others, [activeTabId]: picture }));
    } catch (error) {
      AppLogger.error(error, 'Error capturing tab screenshot before switch');
    }
  }

  async function activateTab({ id }: { id: number }): Promise<void> {
    // Must come before the dispatch, after which another page is active.
    if (id !== activeTabId) await takePicture();
    trackEvent(createEventBuilder(KestlyticsEvents.BROWSER_SWITCH_TAB).build());
    store.dispatch(setActiveTab(id));
    setListOpen(false);
  }

  function dismissTab({ id }: { id: number }): void {
    const { browser } = store.getState();
    const place = browser.tabs.findIndex((tab) => tab.id === id);
    // The right neighbour is preferred, then the left. With tabs A, B and C, closing B leads to C,
    // and closing C leads to B. The last remaining tab has no neighbour, so nothing else is
    // activated.
    const next = browser.tabs[place + 1] ?? browser.tabs[place - 1];
    if (id === browser.activeTab && next) store.dispatch(setActiveTab(next.id));
    store.dispatch(closeTab(id));
    setThumbnails(({ [id]: _, ...others }) => others);
  }

  function dismissAll(): void {
    store.dispatch(closeAllTabs());
    setThumbnails({});
  }

  async function showList(): Promise<void> {
    await takePicture();
    setListOpen(true);
  }

  const hideList = () => setListOpen(false);
  return {
    tabs,
    activeTabId,
    stage,
    thumbnails,
    isListOpen,
    openTab,
    activateTab,
    dismissTab,
    dismissAll,
    showList,
    hideList,
  };
}

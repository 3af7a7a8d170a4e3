import { Screen } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { useSelector, useStore } from 'react-redux';
import { ComponentErrorBoundary } from '~/components/UI/ComponentErrorBoundary';
import {
  BalanceBreakdownSection,
  BalanceEmptyState,
  HomepageActionButtonsGrid,
  HomepageScrollView,
  type SectionRefreshHandle,
  useHomeDeepLinkEffects,
} from '~/components/UI/Homepage';
import { TOKEN_LIST_LINKS, WalletViewSelectorsIDs } from '~/components/UI/Tokens';
import { useHoldings } from '~/hooks/useHoldings';
import { useRefresh } from '~/hooks/useRefresh';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { openReceive } from '~/screens/Accounts';
import { selectChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { isWalletAssetTestNetwork } from '~/util/assets';
import { SectionErrorBoundary } from '~/util/errorBoundary';
import { openTable } from '~/util/tables';
import { endHomepageReadyTrace } from '~/util/trace';
import { whenIdle } from '~/util/whenIdle';
import { MoreSection } from './MoreSection';
import { WalletHeader } from './WalletHeader';

const actionTable = openTable('home', 'actions');
const noticeTable = openTable('home', 'notices');
const sectionTable = openTable('home', 'sections', { more: () => MoreSection });

/** The home: what the selected account owns, what it is worth, and what can be done with it. */
export function WalletView() {
  const navigation = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const holdings = useHoldings();
  const isOnTestNetwork = isWalletAssetTestNetwork(useSelector(selectChainId));
  const asksForFunds = holdings.isEmpty && !isOnTestNetwork;
  const isReady = holdings.amounts !== 'loading';

  const [actions] = useState(() => Object.fromEntries(actionTable.lines()));
  const isSettled = useIsSettled();
  const [sectionNames] = useState(() => sectionTable.names());
  const [sections] = useState(() => new Map<string, SectionRefreshHandle | null>());
  const { isRefreshing, refresh } = useRefresh(
    useCallback(() => Promise.all([...sections.values()].map((section) => section?.refresh())), [sections]),
  );

  useHomeDeepLinkEffects({
    navigation,
    isPerpsEnabled: useSelector((state: RootState) => actions.perps?.isOffered?.(state) ?? false),
    onPerpsTabSelected: useCallback(
      () => actions.perps?.open(navigation.navigate, store.getState()),
      [actions, navigation, store],
    ),
    onNetworkSelectorSelected: useCallback(() => TOKEN_LIST_LINKS.networks?.(navigation.navigate), [navigation]),
  });

  useEffect(() => {
    if (isReady) endHomepageReadyTrace();
  }, [isReady]);

  return (
    <Screen
      header={<WalletHeader />}
      isScrollable={false}
      hasGutter={false}
      testID={WalletViewSelectorsIDs.WALLET_CONTAINER}
    >
      <HomepageScrollView
        isRefreshing={isRefreshing}
        onRefresh={refresh}
        testID={WalletViewSelectorsIDs.WALLET_SCROLL_VIEW}
      >
        <SectionErrorBoundary label="balance">
          <BalanceBreakdownSection holdings={holdings} onRetry={refresh} />
        </SectionErrorBoundary>
        {asksForFunds ? (
          <BalanceEmptyState
            onBuy={actions.buy?.openWhenEmpty}
            onReceive={() => openReceive(navigation.navigate, store.getState())}
          />
        ) : (
          <HomepageActionButtonsGrid actions={actions} />
        )}
        {noticeTable.lines().map(([name, Notice]) => (
          <ComponentErrorBoundary key={name} componentLabel={name}>
            <Notice />
          </ComponentErrorBoundary>
        ))}
        {sectionNames.map((name, index, all) => {
          const Section = index === 0 || isSettled ? sectionTable.find(name) : undefined;
          return Section ? (
            <SectionErrorBoundary key={name} label={name}>
              <Section
                ref={(handle) => {
                  sections.set(name, handle);
                }}
                sectionIndex={index}
                totalSectionsLoaded={all.length}
              />
            </SectionErrorBoundary>
          ) : null;
        })}
      </HomepageScrollView>
    </Screen>
  );
}

/** Whether the first drawing is over. What lies below the tokens waits for that: the phone has nothing else to do before. */
function useIsSettled(): boolean {
  const [isSettled, setSettled] = useState(false);
  useEffect(() => {
    let isHere = true;
    whenIdle(() => isHere && setSettled(true));
    return () => {
      isHere = false;
    };
  }, []);
  return isSettled;
}

import { restToastsOnBar, Screen } from '@nembra/design-system';
import { useFocusEffect, useNavigation } from '@react-navigation/native';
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
import { useEmptyHome } from '~/hooks/useEmptyHome';
import { useHoldings } from '~/hooks/useHoldings';
import { useRefresh } from '~/hooks/useRefresh';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { openReceive } from '~/screens/Accounts';
import type { RootState } from '~/store/types';
import { SectionErrorBoundary } from '~/util/errorBoundary';
import { openTable } from '~/util/tables';
import { endHomepageReadyTrace } from '~/util/trace';
import { whenIdle } from '~/util/whenIdle';
import { MoreSection } from './MoreSection';
import { WalletHeader } from './WalletHeader';

const actionTable = openTable('home', 'actions');
const noticeTable = openTable('home', 'notices');
/** The section for a wallet without money. It replaces the buttons for adding funds. */
const FIRST_STEPS = 'firstSteps';
const sectionTable = openTable('home', 'sections', { more: () => MoreSection });

/** The home screen: the selected account's assets, their value, and the available actions. */
export function WalletView() {
  const navigation = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const holdings = useHoldings();
  const [hasOtherMoney, setHasOtherMoney] = useState(false);
  const emptyAccount = useEmptyHome();
  const emptyHome = emptyAccount === 'ways-to-fill' && hasOtherMoney ? undefined : emptyAccount;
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

  // A toast such as "You received 120 USDC" would otherwise cover the total that has just changed.
  useFocusEffect(restToastsOnBar);
  useEffect(() => {
    if (isReady) endHomepageReadyTrace();
  }, [isReady]);

  const lastAtOnce = Math.max(0, sectionNames.indexOf('tokens'));
  const drawSection = (name: string) => {
    const index = sectionNames.indexOf(name);
    const Section = index <= lastAtOnce || name === first || isSettled ? sectionTable.find(name) : undefined;
    return Section ? (
      <SectionErrorBoundary key={name} label={name}>
        <Section
          ref={(handle) => {
            sections.set(name, handle);
          }}
          sectionIndex={index}
          totalSectionsLoaded={sectionNames.length}
        />
      </SectionErrorBoundary>
    ) : null;
  };
  const first = emptyHome === 'first-step' ? sectionNames.find((name) => name === FIRST_STEPS) : undefined;
  // All sections are in one list, so that a section that moves keeps its state.
  const blocks = [
    first ? (
      drawSection(first)
    ) : emptyHome ? (
      <BalanceEmptyState
        key="empty"
        onBuy={actions.buy?.openWhenEmpty}
        onReceive={() => openReceive(navigation.navigate, store.getState())}
      />
    ) : (
      <HomepageActionButtonsGrid key="actions" actions={actions} />
    ),
    ...noticeTable.lines().map(([name, Notice]) => (
      <ComponentErrorBoundary key={`notice ${name}`} componentLabel={name}>
        <Notice />
      </ComponentErrorBoundary>
    )),
    ...sectionNames.filter((name) => name !== first).map(drawSection),
  ];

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
          <BalanceBreakdownSection holdings={holdings} onRetry={refresh} onOtherMoney={setHasOtherMoney} />
        </SectionErrorBoundary>
        {blocks}
      </HomepageScrollView>
    </Screen>
  );
}

/** True after the first drawing. Everything below the tokens waits for that, so that they appear sooner. */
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

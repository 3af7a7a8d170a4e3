import { Screen, Text, TextColor, useTailwind, useThemeColors } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { RefreshControl, ScrollView } from 'react-native';
import { useSelector } from 'react-redux';
import { TokenListItem } from '~/components/UI/Tokens';
import { KestlyticsEvents } from '~/core/Analytics';
import { useHoldings } from '~/hooks/useHoldings';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectMoneyHubEnabledFlag } from '~/selectors/featureFlagController/money';
import { selectIsKusdConversionGeoEligible } from '~/selectors/kusd';
import { useAnalytics } from '~/util/analytics';
import { MONEY_HUB_EVENTS_CONSTANTS } from '../constants';
import { useKusdOffers } from '../cta/useKusdOffers';
import { CashGetKusdEmptyState } from './CashGetKusdEmptyState';
import { CashTokensFullViewSkeleton } from './CashTokensFullViewSkeleton';
import { KusdEmptyBalanceRow } from './KusdEmptyBalanceRow';
import { MoneyConvertStablecoins } from './MoneyConvertStablecoins';
import { useCashTokensRefresh } from './useCashTokensRefresh';
import { useKusdBalance } from './useKusdBalance';

/** The user's kUSD on each network, and the tokens that can be converted to it. */
export function CashTokensFullView() {
  const tw = useTailwind();
  const colors = useThemeColors();
  const { goBack } = useNavigation<NavigationReference>();
  const { amounts } = useHoldings();
  const { refreshing, onRefresh } = useCashTokensRefresh();
  const isMoneyHubEnabled = useSelector(selectMoneyHubEnabledFlag);
  const isEligible = useSelector(selectIsKusdConversionGeoEligible);
  const { holdings, hasKusdBalanceOnAnyChain } = useKusdBalance();
  const { convertibleTokens, isKusdBuyableOnAnyChain } = useKusdOffers();
  const hasWay = isEligible && (convertibleTokens.length > 0 || isKusdBuyableOnAnyChain);
  const isLoading = amounts === 'loading';
  useViewedReport(isLoading ? undefined : hasKusdBalanceOnAnyChain);

  const header = (
    <Text color={TextColor.TextAlternative} twClassName="pb-4">
      {strings('earn.cash.description')}
    </Text>
  );
  return (
    <Screen title={strings('earn.cash.title')} onBack={goBack} isScrollable={false} hasGutter={false}>
      {isLoading ? (
        <CashTokensFullViewSkeleton
          numChainsWithKusdBalance={holdings.length}
          isMoneyHubEnabled={isMoneyHubEnabled}
          conversionTokenCount={convertibleTokens.length}
          listHeaderComponent={header}
        />
      ) : (
        <ScrollView
          contentContainerStyle={tw('px-6 pb-8')}
          showsVerticalScrollIndicator={false}
          refreshControl={
            <RefreshControl
              refreshing={refreshing}
              onRefresh={() => void onRefresh()}
              colors={[colors['primary-default'] ?? '']}
              progressBackgroundColor={colors['background-section']}
            />
          }
        >
          {header}
          {holdings.map(({ address, chainId }) => (
            <TokenListItem key={chainId} address={address} chainId={chainId} isStaked={false} />
          ))}
          {hasKusdBalanceOnAnyChain ? null : hasWay ? <CashGetKusdEmptyState isInMoneyHub /> : <KusdEmptyBalanceRow />}
          {isMoneyHubEnabled && isEligible && convertibleTokens.length > 0 ? (
            <MoneyConvertStablecoins tokens={convertibleTokens} />
          ) : null}
        </ScrollView>
      )}
    </Screen>
  );
}

/** Reports the screen to analytics, once for each visit. */
function useViewedReport(isFilled: boolean | undefined): void {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const isKnown = isFilled !== undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: later changes don't count as another visit
  useEffect(() => {
    if (!isKnown) return;
    const { EVENT_LOCATIONS, MONEY_HUB_STATES } = MONEY_HUB_EVENTS_CONSTANTS;
    const properties = {
      location: EVENT_LOCATIONS.MONEY_HUB,
      state: isFilled ? MONEY_HUB_STATES.FILLED : MONEY_HUB_STATES.EMPTY,
    };
    trackEvent(createEventBuilder(KestlyticsEvents.MONEY_HUB_VIEWED).addProperties(properties).build());
  }, [isKnown]);
}

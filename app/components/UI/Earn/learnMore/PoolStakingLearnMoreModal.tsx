/*
 * Shows a sheet with a chart of pooled staking's past rates above the text that explains it. The
 * chain ID from the route selects the vault data: one hook supplies the daily rates, which become
 * the chart's points, and another the averages, which give the heading for the chosen timespan. An
 * effect asks both to refresh when the sheet opens.
 */
import { type BottomSheetRef, useTailwind } from '@nembra/design-system';
import { formatChainIdToDec } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useMemo, useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { POOLED_STAKING_FAQ_URL } from '~/constants/urls';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { useAnalytics } from '~/util/analytics';
import { formatPercent } from '~/util/earn';
import { useParams } from '~/util/navigation/navUtils';
import { InteractiveTimespanChart } from '../charts/InteractiveTimespanChart';
import { EVENT_LOCATIONS, EVENT_PROVIDERS } from '../constants';
import { useVaultApyAverages, useVaultApys } from '../staking/vaultHooks';
import { LearnMoreModalFooter } from './LearnMoreModalFooter';
import { parseVaultApyAveragesResponse } from './parseVaultApyAveragesResponse';
import { StakingInfoBodyText } from './StakingInfoBodyText';

/** Explains pooled staking, and shows its past rates. */
export function PoolStakingLearnMoreModal() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  // Converted once, so that both hooks below ask about the same chain in the same format.
  const chainId = formatChainIdToDec(useParams<{ chainId: string }>().chainId);
  const sheet = useRef<BottomSheetRef>(null);
  const { vaultApys, refreshVaultApys, isLoadingVaultApys } = useVaultApys(chainId);
  const { vaultApyAverages, refreshVaultApyAverages } = useVaultApyAverages(chainId);
  // Both functions must keep their identity between renders; a new one each time would start the
  // requests again after every render. The promises are not awaited, so the sheet appears at once.
  useEffect(() => {
    void refreshVaultApys();
    void refreshVaultApyAverages();
  }, [refreshVaultApys, refreshVaultApyAverages]);

  // The chart needs numbers, hence the conversion. The memo keeps the array the same until new
  // rates arrive.
  const points = useMemo(
    () => vaultApys.map(({ timestamp, dailyApy }) => ({ timestamp, value: Number(dailyApy) })),
    [vaultApys],
  );
  const averages = parseVaultApyAveragesResponse(vaultApyAverages);
  const learnMore = () => {
    const properties = {
      selected_provider: EVENT_PROVIDERS.TORVANE,
      text: 'Learn More',
      location: EVENT_LOCATIONS.LEARN_MORE_MODAL,
    };
    // Reported before the sheet is asked to close, so the press counts whatever happens to the
    // navigation.
    trackEvent(createEventBuilder(KestlyticsEvents.STAKE_LEARN_MORE_CLICKED).addProperties(properties).build());
    sheet.current?.onCloseBottomSheet(() => navigate(...createWebviewNavDetails({ url: POOLED_STAKING_FAQ_URL })));
  };
  return (
    <TitledSheet
      ref={sheet}
      title={strings('stake.pool.title')}
      goBack={goBack}
      footer={<LearnMoreModalFooter onLearnMore={learnMore} onClose={() => sheet.current?.onCloseBottomSheet()} />}
    >
      <View style={tw('gap-4')}>
        <InteractiveTimespanChart
          points={points}
          isLoading={isLoadingVaultApys}
          formatValue={(value) => formatPercent(value)}
          describeSpan={(days) => {
            // A span without an average shows a rate of 0 under today's label. The label goes
            // through `strings`, so the parsed averages must carry translation keys, not finished
            // text.
            const { apyAverage = '0', label = 'stake.today' } = averages[days] ?? {};
            return { title: formatPercent(apyAverage), subtitle: strings(label) };
          }}
        />
        <StakingInfoBodyText
          texts={[strings('stake.pool.body'), strings('stake.pool.exit'), strings('stake.pool.risk')]}
        />
      </View>
    </TitledSheet>
  );
}

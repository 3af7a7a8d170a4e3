/*
 * Shows a sheet that explains lending in a few rows of text, with a chart of the market's past
 * rates above them once these have loaded. The token key from the route leads to the earn token,
 * and its market to `useMarketRates`. The response is split into points for the chart and averages
 * for the heading of the chosen timespan. `Reveal` holds the chart at zero height until there are
 * points, so the text can be read without waiting.
 */
import {
  type BottomSheetRef,
  Icon,
  IconColor,
  type IconName,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { LendingApiService } from '@nembra/earn-controller';
import { useNavigation } from '@react-navigation/native';
import { skipToken, useQuery } from '@tanstack/react-query';
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedStyle, useReducedMotion, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { HOUR } from '~/constants/time';
import { LENDING_FAQ_URL } from '~/constants/urls';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { buildSettings } from '~/platform/build-settings';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { formatPercent } from '~/util/earn';
import { useParams } from '~/util/navigation/navUtils';
import { DEFAULT_GRAPH_OPTIONS } from '../charts/geometry';
import { InteractiveTimespanChart } from '../charts/InteractiveTimespanChart';
import type { EarnTokenKey } from '../earnTokens/types';
import { useEarnToken } from '../earnTokens/useEarnTokens';
import { LearnMoreModalFooter } from './LearnMoreModalFooter';
import { parseMarketLendingApyAverages } from './parseMarketLendingApyAverages';

export const EARN_URLS = { LENDING_FAQ: LENDING_FAQ_URL } as const;

/**
 * Sets both the length of the requested history and the longest timespan on offer, so no button
 * reaches beyond the loaded data.
 */
const DAYS = 90;
/**
 * How far below its final place the chart starts, in layout units.
 */
const RISE = 20;
const timespanButtons = DEFAULT_GRAPH_OPTIONS.timespanButtons.filter(({ value }) => value <= DAYS);

const ROWS = [
  { icon: 'Percent', text: 'earn_lending.learn_more.earns' },
  { icon: 'Undo', text: 'earn_lending.learn_more.withdraw' },
  { icon: 'Warning', text: 'earn_lending.learn_more.risk' },
] as const satisfies { icon: IconName; text: string }[];

/** Explains lending, and shows the past rates of the token's market. */
export function LendingLearnMoreModal() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const { earnToken } = useEarnToken(useParams<{ token: EarnTokenKey }>().token);
  const sheet = useRef<BottomSheetRef>(null);
  const rates = useMarketRates(earnToken?.experience.market);
  // Memoised so that the chart gets the same array until the rates change. The empty fallback sits
  // inside the memo for the same reason.
  const points = useMemo(() => rates?.apys.map(({ timestamp, apy }) => ({ timestamp, value: apy })) ?? [], [rates]);
  const averages = rates ? parseMarketLendingApyAverages(rates.averages) : {};
  // Navigation is handed to the sheet's close call instead of being run beside it, so the sheet
  // decides when the web page opens.
  const learnMore = () =>
    sheet.current?.onCloseBottomSheet(() => navigate(...createWebviewNavDetails({ url: EARN_URLS.LENDING_FAQ })));
  return (
    <TitledSheet
      ref={sheet}
      title={strings('earn_lending.learn_more.title')}
      goBack={goBack}
      footer={<LearnMoreModalFooter onLearnMore={learnMore} onClose={() => sheet.current?.onCloseBottomSheet()} />}
    >
      <Reveal isShown={points.length > 0}>
        <InteractiveTimespanChart
          points={points}
          isLoading={false}
          timespanButtons={timespanButtons}
          formatValue={(value) => formatPercent(value)}
          describeSpan={(days) => {
            // `averages` is keyed by number of days. It is empty until the rates load, and a span
            // without an entry gets blank texts instead of a made-up rate.
            const average = averages[days];
            return { title: average ? formatPercent(average.apyAverage) : '', subtitle: average?.label ?? '' };
          }}
        />
      </Reveal>
      <View style={tw('gap-4')}>
        {ROWS.map(({ icon, text }) => (
          <View key={text} style={tw('flex-row gap-4')}>
            <Icon name={icon} color={IconColor.IconAlternative} />
            <Text color={TextColor.TextAlternative} twClassName="flex-1">
              {strings(text)}
            </Text>
          </View>
        ))}
      </View>
    </TitledSheet>
  );
}

type Market = { id: string; chainId: number; protocol: string };

/**
 * Loads the past rates of one market. `skipToken` keeps the query from running while the market is
 * unknown or basic functionality is switched off; the result is then undefined, unless the cache
 * already holds data under the same key.
 */
function useMarketRates(market: Market | undefined) {
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  // Each pair of chain and market has its own cache entry. It counts as fresh for an hour, so a
  // sheet that finds it in the cache does not ask again.
  const { data } = useQuery({
    queryKey: ['earn', 'marketRates', market?.chainId, market?.id],
    queryFn:
      market && mayAsk
        ? () => {
            const { chainId, protocol, id: marketId } = market;
            const service = new LendingApiService({ url: buildSettings.stakingUrl });
            return service.getHistoricMarketApys({ chainId, protocol, marketId, days: DAYS });
          }
        : skipToken,
    staleTime: HOUR,
  });
  return data;
}

/** Expands and fades in content that loads after the sheet has opened. */
function Reveal({ isShown, children }: { isShown: boolean; children: ReactNode }) {
  // Stays 0 until the first layout. The content is positioned absolutely, so it takes its natural
  // height even while the wrapper around it is still closed.
  const [height, setHeight] = useState(0);
  const isStill = useReducedMotion();
  const shown = useSharedValue(0);
  useEffect(() => {
    // Runs between 0 (hidden) and 1 (shown). With reduced motion it jumps straight to the end
    // value.
    shown.value = isStill ? Number(isShown) : withTiming(Number(isShown));
  }, [isShown, isStill, shown]);
  // Halfway, with a content height of 200, the wrapper is 100 high, half opaque and 10 below its
  // place. `height` is a dependency because the style must be rebuilt once the content has been
  // measured.
  const style = useAnimatedStyle(
    () => ({
      height: shown.value * height,
      opacity: shown.value,
      transform: [{ translateY: (1 - shown.value) * RISE }],
    }),
    [height],
  );
  // Clipping hides the part of the content that the wrapper has not yet opened up to. The bottom
  // padding belongs to the measured content, so the gap below the chart collapses with it.
  return (
    <Animated.View style={[{ overflow: 'hidden' }, style]}>
      <View
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        style={{ position: 'absolute', left: 0, right: 0, paddingBottom: 24 }}
      >
        {children}
      </View>
    </Animated.View>
  );
}

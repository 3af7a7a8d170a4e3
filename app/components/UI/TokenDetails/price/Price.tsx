import { ButtonIcon, Figure, Skeleton, TabEmptyState, Text, TextColor, useTailwind } from '@nembra/design-system';
import { isNonEvmChainId } from '@nembra/primitives';
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { type TimePeriod, TOKEN_OVERVIEW_CHART_HEIGHT } from '~/components/UI/Tokens';
import { getLocaleLanguageCode, locale, strings } from '~/locales/i18n';
import { getMultichainAssetsRatesControllerConversionRates } from '~/selectors/assets/views';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectTokenDetailsAdvancedChartEnabled } from '~/selectors/featureFlagController/tokenDetails';
import type { RootState } from '~/store/types';
import { getDecimalMark } from '~/util/amounts';
import { getFormattedPercentageChange, getPercentageTextColor } from '~/util/assets';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { CandleChart } from '../candles/CandleChart';
import { TokenOverviewSelectorsIDs as ids } from '../testIds';
import type { Token } from '../useToken';
import { ChartNavigationButton } from './ChartNavigationButton';
import { calculateAssetPrice } from './calculateAssetPrice';
import { formatTokenPrice, NO_FIGURE } from './formatTokenPrice';
import { PriceChart } from './PriceChart';
import { useTokenHistoricalPrices } from './useTokenHistoricalPrices';
import type { TokenMarket } from './useTokenMarket';

const PERIODS = ['1d', '1w', '1m', '3m', '1y', 'all'] as const satisfies TimePeriod[];
type Period = (typeof PERIODS)[number];

// Low enough for the balance below the chart to be visible on a tall screen.
const CHART_HEIGHT = Math.min(TOKEN_OVERVIEW_CHART_HEIGHT, 236);
const CANDLES_HEIGHT = 300;

/**
 * The price, its change over a period, and its chart. While the user touches the chart, it shows the price at that
 * point.
 */
export function Price({ token, market }: { token: Token; market: TokenMarket }) {
  const tw = useTailwind();
  const queryClient = useQueryClient();
  const { assetId, chainId } = token;
  const { currency, figures, isOld } = market;
  const [period, setPeriod] = useState<Period>('1d');
  const [activeIndex, setActiveIndex] = useState(-1);
  const [showsCandles, setShowsCandles] = useState(false);
  const isOffline = useSelector(selectIsOffline);
  const mayShowCandles = useSelector(selectTokenDetailsAdvancedChartEnabled);
  const { points, isLoading, isUnreachable } = useTokenHistoricalPrices(assetId, period, market);
  const multichainAssetRates = useSelector(
    (state: RootState) => assetId && getMultichainAssetsRatesControllerConversionRates(state)[assetId],
  );

  const { currentPrice, comparePrice, pricePercentChange } = calculateAssetPrice({
    isEvmAssetSelected: !isNonEvmChainId(chainId),
    // This price is already in the user's currency.
    exchangeRate: figures?.price,
    tickerConversionRate: 1,
    multichainAssetRates,
    prices: points,
    timePeriod: period,
  });
  // A token with a price history also has candles.
  const hasCandles = mayShowCandles && (points.length > 0 || showsCandles);
  const active = points[activeIndex];
  const price = active?.[1] ?? Number(currentPrice);
  // The rates have no change over three months, only one over 200 days.
  const statedPercent = active || period === '3m' ? undefined : pricePercentChange;
  const when = active
    ? formatMoment(active[0], period)
    : isOld
      ? strings('asset_overview.last_known_price')
      : strings(`asset_overview.chart_time_period.${period}`);

  if (!figures && !isLoading && !isUnreachable) {
    return (
      <View style={tw('gap-2 pb-2')}>
        <Figure amount={NO_FIGURE} color={TextColor.TextAlternative} testID={ids.PRICE} />
        <Text color={TextColor.TextAlternative} testID={ids.PRICE_CHANGE}>
          {strings('asset_overview.no_price')}
        </Text>
      </View>
    );
  }

  return (
    <View>
      {market.isLoading ? (
        <Skeleton height={64} width={200} />
      ) : (
        <Figure
          amount={figures ? formatTokenPrice(price, currency) : NO_FIGURE}
          decimalMark={getDecimalMark(locale)}
          hasQuietDecimals={Number(currentPrice) >= 1}
          color={figures && !isOld ? TextColor.TextDefault : TextColor.TextAlternative}
          testID={ids.PRICE}
        />
      )}
      <View style={tw('mb-3 mt-2 min-h-6 flex-row items-center justify-between gap-4')}>
        <View style={tw('min-w-0 shrink')} testID={ids.PRICE_CHANGE}>
          {isLoading ? (
            <Skeleton height={24} width={180} />
          ) : comparePrice > 0 ? (
            <PriceChange
              difference={price - comparePrice}
              percent={statedPercent ?? (price / comparePrice - 1) * 100}
              currency={currency}
              hasCentsOnly={price >= 1}
              when={when}
            />
          ) : figures && isOld ? (
            <Text color={TextColor.TextAlternative}>{when}</Text>
          ) : null}
        </View>
        {hasCandles ? (
          <ButtonIcon
            iconName={showsCandles ? 'Collapse' : 'Candlestick'}
            accessibilityLabel={strings(showsCandles ? 'advanced_chart.show_simple' : 'advanced_chart.show_candles')}
            onPress={() => setShowsCandles(!showsCandles)}
            testID={ids.CHART_MODE}
          />
        ) : null}
      </View>
      {hasCandles && showsCandles ? (
        <CandleChart token={token} market={market} height={CANDLES_HEIGHT} />
      ) : (
        <>
          <View style={{ height: CHART_HEIGHT }}>
            {points.length > 0 ? (
              <PriceChart
                prices={points}
                currency={currency}
                activeIndex={activeIndex}
                onActiveIndexChange={setActiveIndex}
              />
            ) : isLoading ? (
              <Skeleton height={CHART_HEIGHT} testID={ids.CHART_LOADING} />
            ) : (
              <TabEmptyState
                testID={ids.CHART_NO_DATA}
                twClassName="flex-1 self-center"
                description={strings(isUnreachable ? 'asset_overview.chart_failed' : 'asset_overview.no_chart_data')}
                actionButtonText={strings('asset_overview.try_again')}
                onAction={
                  isUnreachable && !isOffline
                    ? () => queryClient.invalidateQueries({ queryKey: ['prices'] })
                    : undefined
                }
              />
            )}
          </View>
          <View style={tw('mt-3 flex-row')} accessibilityRole="radiogroup">
            {PERIODS.map((key) => (
              <ChartNavigationButton
                key={key}
                label={strings(`asset_overview.chart_time_period_navigation.${key}`)}
                accessibilityLabel={strings(`asset_overview.chart_time_period.${key}`)}
                selected={key === period}
                onPress={() => setPeriod(key)}
                testID={`${ids.RANGE_BUTTON}${key}`}
              />
            ))}
          </View>
        </>
      )}
    </View>
  );
}

type PriceChangeProps = { difference: number; percent: number; currency: string; hasCentsOnly: boolean; when: string };

function PriceChange({ difference, percent, currency, hasCentsOnly, when }: PriceChangeProps) {
  // The tiny moves of a stablecoin are neither gain nor loss.
  const rounded = Math.round(percent * 100) / 100 || 0;
  const size = rounded === 0 ? 0 : Math.abs(difference);
  const amount = formatTokenPrice(hasCentsOnly && size >= 0.01 ? Number(size.toFixed(2)) : size, currency);
  return (
    <Text color={TextColor.TextAlternative}>
      <Text color={getPercentageTextColor(false, rounded)}>
        {`${difference < 0 && size > 0 ? '-' : '+'}${amount} ${getFormattedPercentageChange(rounded, locale)}`}
      </Text>
      {` ${when}`}
    </Text>
  );
}

function formatMoment(timeMs: number, period: Period): string {
  const detail: Intl.DateTimeFormatOptions =
    period === '1y' || period === 'all'
      ? { year: 'numeric' }
      : { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' };
  return getIntlDateTimeFormatter(getLocaleLanguageCode(), { month: 'short', day: 'numeric', ...detail }).format(
    timeMs,
  );
}

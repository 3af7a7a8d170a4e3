import type { Candle } from '@nembra/api-platform-client';
import { ButtonIcon, FilterButton, Skeleton, TabEmptyState, useTailwind, useThemeColors } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { AdvancedChart, advancedChartLineChromePresets, ChartType } from '~/components/UI/AdvancedChart';
import {
  DEFAULT_TOKEN_OVERVIEW_CHART_INTERVAL,
  TOKEN_OVERVIEW_CHART_INTERVALS,
  type TokenOverviewChartInterval,
} from '~/components/UI/Tokens';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectTokenDetailsTechnicalIndicatorsEnabled } from '~/selectors/featureFlagController/tokenDetails';
import { type AnalyticsProperties, useAnalytics } from '~/util/analytics';
import { navigateWithDetails } from '~/util/navigation/navUtils';
import { ChartNavigationButton } from '../price/ChartNavigationButton';
import type { TokenMarket } from '../price/useTokenMarket';
import { TokenOverviewSelectorsIDs as ids } from '../testIds';
import type { Token } from '../useToken';
import { chooseMovingAverages, createMAPickerNavDetails, getPeriod, isMovingAverage } from './movingAverages';
import { OHLCVBar } from './OHLCVBar';
import { useChartTrace } from './useChartTrace';
import { useTokenCandles } from './useTokenCandles';

const { subPaneHeightRatio, useSubscriptPriceFormat } = advancedChartLineChromePresets.tokenOverview;

/** The price chart as candles or as a line, with volume and moving averages. */
export function CandleChart({ token, market, height }: { token: Token; market: TokenMarket; height: number }) {
  const tw = useTailwind();
  const accent = String(useThemeColors()['primary-default']);
  const [interval, setInterval] = useState<TokenOverviewChartInterval>(DEFAULT_TOKEN_OVERVIEW_CHART_INTERVAL);
  const [chartType, setChartType] = useState<ChartType>(ChartType.Candles);
  const [held, setHeld] = useState<{ seriesKey: string; candle: Candle | null }>();
  const { candles, seriesKey, isLoading, isError, refetch } = useTokenCandles(token.assetId, interval, market);
  const { indicators, openPicker } = useIndicators(chartType);
  const hasIndicators = useSelector(selectTokenDetailsTechnicalIndicatorsEnabled);
  const averages = useMemo(() => indicators.filter(isMovingAverage).map(getPeriod), [indicators]);
  const endTrace = useChartTrace(seriesKey);
  const isLine = chartType === ChartType.Line;
  const shown = (held?.seriesKey === seriesKey ? held.candle : undefined) ?? candles.at(-1);

  return (
    <View style={tw('gap-3')} testID={ids.CANDLES}>
      <OHLCVBar candle={shown} currency={market.currency} />
      {candles.length > 0 ? (
        <AdvancedChart
          ohlcvData={candles}
          ohlcvSeriesKey={seriesKey}
          chartType={chartType}
          movingAverages={averages}
          height={height}
          subPaneHeightRatio={subPaneHeightRatio}
          useSubscriptPriceFormat={useSubscriptPriceFormat}
          lineColorOverride={accent}
          onCrosshairMove={(candle) => setHeld({ seriesKey, candle })}
          onFirstRender={endTrace}
        />
      ) : isLoading ? (
        <Skeleton height={height} testID={ids.CHART_LOADING} />
      ) : (
        <TabEmptyState
          testID={ids.CHART_NO_DATA}
          twClassName="self-center"
          style={{ minHeight: height }}
          description={strings(isError ? 'asset_overview.chart_failed' : 'asset_overview.no_chart_data')}
          actionButtonText={strings('asset_overview.try_again')}
          onAction={isError ? refetch : undefined}
        />
      )}
      <View style={tw('flex-row')} accessibilityRole="radiogroup">
        {TOKEN_OVERVIEW_CHART_INTERVALS.map((key) => (
          <ChartNavigationButton
            key={key}
            label={strings(`advanced_chart.interval.${key}`)}
            accessibilityLabel={strings(`advanced_chart.interval_name.${key}`)}
            selected={key === interval}
            onPress={() => setInterval(key)}
            testID={`${ids.INTERVAL_BUTTON}${key}`}
          />
        ))}
      </View>
      <View style={tw('flex-row items-center gap-3')}>
        <ButtonIcon
          iconName={isLine ? 'Candlestick' : 'Graph'}
          accessibilityLabel={strings(isLine ? 'advanced_chart.show_candles' : 'advanced_chart.show_line')}
          onPress={() => setChartType(isLine ? ChartType.Candles : ChartType.Line)}
        />
        {hasIndicators ? (
          <FilterButton isSelected={averages.length > 0} onPress={openPicker} testID={ids.INDICATOR_BUTTON}>
            {strings('advanced_chart.moving_averages')}
          </FilterButton>
        ) : null}
      </View>
    </View>
  );
}

function useIndicators(chartType: ChartType) {
  const navigation = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const [indicators, setIndicators] = useState<readonly string[]>([]);
  const report = (properties: AnalyticsProperties) => {
    const event = createEventBuilder(KestlyticsEvents.CHART_INTERACTED);
    const chart_type = chartType === ChartType.Candles ? 'candlestick' : 'line';
    trackEvent(event.addProperties({ ...properties, chart_type }).build());
  };

  function openPicker(): void {
    report({
      interaction_type: 'indicator_selector_opened',
      selector_type: 'moving_averages',
      indicators_active: [...indicators],
    });
    const onDone = (chosen: string[]) => {
      const next = chooseMovingAverages(indicators, chosen);
      for (const { name, isOn } of next.toggled) {
        report({
          interaction_type: 'indicator_toggled',
          indicator_type: name,
          indicator_action: isOn ? 'on' : 'off',
          indicators_active: next.indicators,
        });
      }
      setIndicators(next.indicators);
    };
    navigateWithDetails(
      navigation,
      createMAPickerNavDetails({ selectedMAs: indicators.filter(isMovingAverage), onDone }),
    );
  }
  return { indicators, openPicker };
}

import { CandleSchema } from '@nembra/api-platform-client';
import { Skeleton, Text, TextColor, useTailwind, useThemeColors } from '@nembra/design-system';
import { tryParseJson } from '@nembra/primitives';
import { useCallback, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import * as v from 'valibot';
import { getLocaleLanguageCode, locale, strings } from '~/locales/i18n';
import { links } from '~/platform/links';
import { NO_ORIGIN, WebView, type WebViewHandle } from '~/platform/web-view';
import { getDecimalMark } from '~/util/amounts';
import { hexToRgba, resolveCurrentPriceColor } from './colors';
import { describeUpdate, type SentSeries } from './describeUpdate';
import { type ChartColors, createAdvancedChartTemplate } from './page/createAdvancedChartTemplate';
import { type AdvancedChartHandle, type AdvancedChartProps, ChartType, type PriceLine, type TimeMarker } from './types';

export const DEFAULT_CHART_HEIGHT = 900;

const NO_AVERAGES: readonly number[] = [];
const NO_LINES: readonly PriceLine[] = [];
const NO_MARKERS: readonly TimeMarker[] = [];

const MessageSchema = v.variant('type', [
  v.object({ type: v.literal('CHART_READY') }),
  v.object({ type: v.literal('CROSSHAIR'), bar: v.nullable(CandleSchema) }),
  v.object({ type: v.literal('FIRST_RENDER'), metrics: v.record(v.string(), v.unknown()) }),
  v.object({ type: v.literal('OPEN_LINK'), url: v.pipe(v.string(), v.startsWith('https://')) }),
  v.object({ type: v.literal('ERROR'), message: v.string() }),
]);

/**
 * A price chart with volume, as candles or as a line, drawn by a page in a web view. The parent provides the candles.
 */
export function AdvancedChart({
  ref,
  ohlcvData,
  ohlcvSeriesKey,
  chartType = ChartType.Candles,
  movingAverages = NO_AVERAGES,
  priceLines = NO_LINES,
  timeMarkers = NO_MARKERS,
  visibleSpanMs,
  height = DEFAULT_CHART_HEIGHT,
  subPaneHeightRatio = 0.2,
  useSubscriptPriceFormat = false,
  onCrosshairMove,
  onFirstRender,
  onError,
  testID,
  ...overrides
}: AdvancedChartProps) {
  const tw = useTailwind();
  const view = useRef<WebViewHandle>(null);
  const sent = useRef<SentSeries>(undefined);
  const [isReady, setReady] = useState(false);
  const [isDrawn, setDrawn] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  const colors = useChartColors(overrides);

  // The HTML is created once: changing it would reload the page.
  const [html] = useState(() =>
    createAdvancedChartTemplate({
      colors,
      subPaneHeightRatio,
      useSubscriptPriceFormat,
      locale: getLocaleLanguageCode(),
      decimalMark: getDecimalMark(locale),
    }),
  );
  const source = useMemo(() => ({ html }), [html]);
  const post = useCallback((message: object) => {
    view.current?.postMessage(JSON.stringify(message), NO_ORIGIN);
  }, []);

  const options = JSON.stringify({ chartType, movingAverages });
  useEffect(() => {
    if (isReady) post({ type: 'SET_CHART_OPTIONS', payload: JSON.parse(options) });
  }, [isReady, options, post]);

  const lines = JSON.stringify(priceLines);
  useEffect(() => {
    if (isReady) post({ type: 'SET_PRICE_LINES', payload: { lines: JSON.parse(lines) } });
  }, [isReady, lines, post]);

  const markers = JSON.stringify(timeMarkers);
  useEffect(() => {
    if (isReady) post({ type: 'SET_TIME_MARKERS', payload: { markers: JSON.parse(markers) } });
  }, [isReady, markers, post]);

  useImperativeHandle<AdvancedChartHandle | null, AdvancedChartHandle | null>(
    ref,
    () =>
      isDrawn
        ? {
            focusTime: (time, { spanMs }) => post({ type: 'FOCUS_TIME', payload: { time, spanMs } }),
            pulseTradeMarker: (id) => post({ type: 'PULSE_MARKER', payload: { id } }),
          }
        : null,
    [isDrawn, post],
  );

  const shownColors = JSON.stringify(colors);
  const builtColors = useRef(shownColors);
  useEffect(() => {
    if (!isReady || builtColors.current === shownColors) return;
    builtColors.current = shownColors;
    post({ type: 'SET_THEME_COLORS', payload: JSON.parse(shownColors) });
  }, [isReady, shownColors, post]);

  useEffect(() => {
    if (!isReady || ohlcvData.length === 0) return;
    const next = { seriesKey: ohlcvSeriesKey, bars: ohlcvData };
    const visibleCount = countVisible(ohlcvData, visibleSpanMs);
    for (const message of describeUpdate(sent.current, next, visibleCount)) post(message);
    sent.current = next;
  }, [isReady, ohlcvData, ohlcvSeriesKey, visibleSpanMs, post]);

  function fail(message: string): void {
    setFailed(true);
    onError?.(message);
  }

  function hear(data: string): void {
    const { success, output: message } = v.safeParse(MessageSchema, tryParseJson(data));
    if (!success) return;
    if (message.type === 'CHART_READY') setReady(true);
    else if (message.type === 'CROSSHAIR') onCrosshairMove?.(message.bar);
    else if (message.type === 'OPEN_LINK') void links.open(message.url).catch(() => undefined);
    else if (message.type === 'ERROR') fail(message.message);
    else {
      setDrawn(true);
      onFirstRender?.(message.metrics);
    }
  }

  if (hasFailed) {
    return (
      <View style={[tw('w-full items-center justify-center'), { height }]} testID={testID}>
        <Text color={TextColor.ErrorDefault}>{strings('advanced_chart.failed')}</Text>
      </View>
    );
  }
  return (
    <View style={[tw('w-full'), { height }]} testID={testID}>
      <WebView
        ref={view}
        source={source}
        onMessage={({ data }) => hear(data)}
        onError={({ code }) => fail(`The page of the chart has ended: ${code}`)}
      />
      {isDrawn ? null : (
        <View style={tw('absolute inset-0 bg-default')}>
          <Skeleton height={height} width="100%" />
        </View>
      )}
    </View>
  );
}

function countVisible(bars: AdvancedChartProps['ohlcvData'], spanMs: number | undefined): number | undefined {
  const from = (bars.at(-1)?.time ?? 0) - (spanMs ?? 0);
  return spanMs === undefined ? undefined : bars.filter(({ time }) => time >= from).length;
}

type Overrides = Pick<
  AdvancedChartProps,
  | 'lineColorOverride'
  | 'successColorOverride'
  | 'errorColorOverride'
  | 'currentPriceLineColorOverride'
  | 'volumeSuccessColorOverride'
  | 'volumeErrorColorOverride'
  | 'labelStyleOverrides'
>;

function useChartColors({ labelStyleOverrides, ...overrides }: Overrides): ChartColors {
  const theme = useThemeColors();
  const themeSuccessDefault = String(theme['success-default']);
  const successColor = overrides.successColorOverride ?? themeSuccessDefault;
  const errorColor = overrides.errorColorOverride ?? String(theme['error-default']);
  return {
    background: String(theme['background-default']),
    text: String(theme['text-alternative']),
    grid: String(theme['border-muted']),
    successColor,
    errorColor,
    lineColor: overrides.lineColorOverride ?? successColor,
    currentPriceColor: resolveCurrentPriceColor({
      ...overrides,
      lastValuePillColor: labelStyleOverrides?.lastValuePillColor,
      themeSuccessDefault,
    }),
    volumeSuccessColor: overrides.volumeSuccessColorOverride ?? hexToRgba(successColor, 0.3),
    volumeErrorColor: overrides.volumeErrorColorOverride ?? hexToRgba(errorColor, 0.3),
  };
}

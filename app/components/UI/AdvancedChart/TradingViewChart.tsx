import { type Candle, CandleSchema } from '@nembra/api-platform-client';
import { Skeleton, Text, TextColor, TextVariant, useTailwind, useTheme, useThemeColors } from '@nembra/design-system';
import { tryParseJson } from '@nembra/primitives';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import * as v from 'valibot';
import { getLocaleLanguageCode, strings } from '~/locales/i18n';
import { NO_ORIGIN, WebView, type WebViewHandle } from '~/platform/web-view';
import { DevLogger } from '~/util/logger';
import { hexToRgba } from './colors';
import { type CandleSet, describeCandles, type ShownSeries } from './describeCandles';
import { createTradingViewChartTemplate } from './page/createAdvancedChartTemplate';

const MessageSchema = v.variant('type', [
  v.object({ type: v.literal('CHART_READY') }),
  v.object({ type: v.literal('CROSSHAIR'), bar: v.nullable(CandleSchema) }),
  v.object({ type: v.literal('ERROR'), message: v.string() }),
]);

export type TradingViewChartProps = {
  /** The market to show. Candles of another market are ignored. */
  symbol?: string;
  candleData: CandleSet | undefined;
  visibleCandleCount?: number;
  height: number;
  /** Formats the prices of the touched candle. */
  formatPrice: (price: number) => string;
  testID?: string;
};

/** A simple candle chart, for use when the advanced chart is disabled or has failed. */
export function TradingViewChart(props: TradingViewChartProps) {
  const { themeAppearance } = useTheme();
  // The page is created with its colours, so another theme needs a new one.
  return <ThemedChart key={themeAppearance} {...props} />;
}

function ThemedChart({
  symbol,
  candleData,
  visibleCandleCount = 45,
  height,
  formatPrice,
  testID,
}: TradingViewChartProps) {
  const tw = useTailwind();
  const theme = useThemeColors();
  const view = useRef<WebViewHandle>(null);
  const shown = useRef<ShownSeries>(undefined);
  const [status, setStatus] = useState<'loading' | 'ready' | 'failed'>('loading');
  const [held, setHeld] = useState<Candle | null>(null);
  const [source] = useState(() => ({ html: createPageText(theme) }));

  useEffect(() => {
    if (status !== 'ready') return;
    if (symbol && candleData?.candles.length && candleData.symbol !== symbol) {
      const details = `Expected: ${symbol}, Got: ${candleData.symbol}`;
      DevLogger.log('TradingViewChart: Ignoring mismatched candleData', details);
      return;
    }
    const update = describeCandles(shown.current, candleData, visibleCandleCount);
    shown.current = update.shown;
    view.current?.postMessage(JSON.stringify(update.message), NO_ORIGIN);
  }, [status, symbol, candleData, visibleCandleCount]);

  function hear(data: string): void {
    const { success, output: message } = v.safeParse(MessageSchema, tryParseJson(data));
    if (!success) return;
    if (message.type === 'CHART_READY') setStatus('ready');
    else if (message.type === 'CROSSHAIR') setHeld(message.bar);
    else setStatus('failed');
  }

  if (status === 'failed') {
    return (
      <View style={[tw('items-center justify-center rounded-lg bg-error-muted'), { height }]} testID={testID}>
        <Text color={TextColor.ErrorDefault}>{strings('advanced_chart.failed')}</Text>
      </View>
    );
  }
  return (
    <View style={[tw('overflow-hidden rounded-lg bg-default'), { height }]} testID={testID}>
      <WebView ref={view} source={source} onMessage={({ data }) => hear(data)} onError={() => setStatus('failed')} />
      {held ? <Legend candle={held} formatPrice={formatPrice} /> : null}
      {status === 'loading' ? (
        <View style={tw('absolute inset-0 bg-default')}>
          <Skeleton height={height} width="100%" />
        </View>
      ) : null}
    </View>
  );
}

function createPageText(theme: Readonly<Record<string, string | undefined>>): string {
  const successColor = String(theme['success-default']);
  const errorColor = String(theme['error-default']);
  return createTradingViewChartTemplate({
    locale: getLocaleLanguageCode(),
    colors: {
      background: String(theme['background-default']),
      text: String(theme['text-alternative']),
      grid: String(theme['border-muted']),
      successColor,
      errorColor,
      lineColor: successColor,
      currentPriceColor: String(theme['text-default']),
      volumeSuccessColor: hexToRgba(successColor, 0.3),
      volumeErrorColor: hexToRgba(errorColor, 0.3),
    },
  });
}

function Legend({ candle, formatPrice }: { candle: Candle; formatPrice: (price: number) => string }) {
  const tw = useTailwind();
  const figures = [
    [strings('advanced_chart.open'), candle.open],
    [strings('advanced_chart.high'), candle.high],
    [strings('advanced_chart.low'), candle.low],
    [strings('advanced_chart.close'), candle.close],
  ] as const;
  return (
    <View style={tw('absolute left-1 top-1 gap-0.5 rounded-sm bg-default p-1')} pointerEvents="none">
      {[figures.slice(0, 2), figures.slice(2)].map((line) => (
        <View key={line[0]?.[0]} style={tw('flex-row gap-2.5')}>
          {line.map(([label, price]) => (
            <Text key={label} variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
              {label} {formatPrice(price)}
            </Text>
          ))}
        </View>
      ))}
    </View>
  );
}

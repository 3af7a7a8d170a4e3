/*
 * Shows a price series in a web page that is built once per mount, and keeps that page up to date
 * through messages. The page first reports that it is ready, then receives commands worked out
 * from the last series sent and the new one, and finally reports that it has drawn. Until then a
 * skeleton covers it. Touches come back from the page as points, and a failure of the page or of
 * its loading replaces the chart with a text.
 */
import {
  Skeleton,
  Text,
  TextColor,
  useReducedMotion,
  useTailwind,
  useTheme,
  useThemeColors,
} from '@nembra/design-system';
import { tryParseJson } from '@nembra/primitives';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { createChartPage, hexToRgba } from '~/components/UI/AdvancedChart';
import { getLocaleLanguageCode, strings } from '~/locales/i18n';
import { NO_ORIGIN, WebView, type WebViewHandle } from '~/platform/web-view';
import { DevLogger } from '~/util/logger';
import { describeSeries, type LivelineSeries } from './describeSeries';
import type { LivelinePoint } from './livePoints';
import { livelineScript } from './page/livelineScript';
import { parseWebViewMessage } from './parseWebViewMessage';

export const DEFAULT_CHART_HEIGHT = 220;

type Props = {
  series: LivelineSeries;
  height?: number;
  /** Called with the touched point, and with null when the touch ends. */
  onHover?: (point: LivelinePoint | null) => void;
  /** The description of the chart for screen readers. */
  accessibilityLabel: string;
  testID?: string;
};

/** A chart of a live price, drawn in a web view. */
export function LivelineChart(props: Props) {
  const { themeAppearance } = useTheme();
  // The colours are part of the page, so a new theme needs a new page.
  return <ThemedChart key={themeAppearance} {...props} />;
}

function ThemedChart({ series, height = DEFAULT_CHART_HEIGHT, onHover, accessibilityLabel, testID }: Props) {
  const tw = useTailwind();
  const theme = useThemeColors();
  const isStill = useReducedMotion();
  const view = useRef<WebViewHandle>(null);
  // The series that the page was last brought up to date with. It is a ref, because changing it
  // must not cause a render.
  const shown = useRef<LivelineSeries>(undefined);
  const [status, setStatus] = useState<'loading' | 'ready' | 'drawn' | 'failed'>('loading');
  // The state initializer runs on the first render alone, so the web view keeps the same source
  // object. A source built on each render would hand it a new page with every price.
  const [source] = useState(() => ({ html: createPageText(theme, isStill) }));
  const isReady = status === 'ready' || status === 'drawn';

  useEffect(() => {
    // Nothing is sent before the page listens. When it becomes ready, this effect runs again with
    // the newest series. The step from 'ready' to 'drawn' leaves isReady true and therefore sends
    // nothing twice.
    if (!isReady) return;
    const command = describeSeries(shown.current, series);
    // Stored even when there is no command, so that the next comparison starts from this series.
    shown.current = series;
    if (command) view.current?.postMessage(JSON.stringify(command), NO_ORIGIN);
  }, [isReady, series]);

  function hear(data: string): void {
    // Messages arrive as text from the page, so they are parsed and checked before use. One that
    // is not recognized matches no branch below and is ignored.
    const message = parseWebViewMessage(tryParseJson(data));
    if (message?.type === 'CHART_READY') setStatus('ready');
    else if (message?.type === 'HOVER') onHover?.(readPoint(message.payload));
    else if (message?.type === 'PERF') {
      // The first drawing has finished, so the skeleton can go.
      setStatus('drawn');
      DevLogger.log('LivelineChart: drawn', message.payload);
    } else if (message?.type === 'ERROR') {
      DevLogger.log('LivelineChart: failed', message.payload);
      setStatus('failed');
    }
  }

  // This branch unmounts the web view, and with it the source of further messages. The failure
  // therefore stays until the chart is mounted again, for example by a new theme.
  if (status === 'failed') {
    return (
      <View style={[tw('items-center justify-center'), { height }]} testID={testID}>
        <Text color={TextColor.TextAlternative}>{strings('advanced_chart.failed')}</Text>
      </View>
    );
  }
  // The web view is mounted under the skeleton from the start, because it has to load and draw
  // before the skeleton may be removed.
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={accessibilityLabel}
      style={{ height }}
      testID={testID}
    >
      <WebView
        ref={view}
        source={source}
        backgroundColor={theme['background-default']}
        onMessage={({ data }) => hear(data)}
        onError={() => setStatus('failed')}
      />
      {status === 'drawn' ? null : (
        <View style={tw('absolute inset-0 bg-default')}>
          <Skeleton height={height} width="100%" />
        </View>
      )}
    </View>
  );
}

function createPageText(theme: Readonly<Record<string, string | undefined>>, isStill: boolean): string {
  const [above, below, line] = [theme['success-default'], theme['error-default'], theme['primary-default']].map(String);
  return createChartPage(livelineScript, {
    locale: getLocaleLanguageCode(),
    isStill,
    colors: {
      background: String(theme['background-default']),
      text: String(theme['text-alternative']),
      grid: String(theme['border-muted']),
      above,
      aboveFill: hexToRgba(above!, 0.18),
      below,
      belowFill: hexToRgba(below!, 0.18),
      line,
      lineFill: hexToRgba(line!, 0.14),
    },
  });
}

/**
 * A payload without a numeric time and value becomes null, which is also how onHover learns that
 * the touch has ended.
 */
function readPoint(payload: unknown): LivelinePoint | null {
  const { time, value } = (payload ?? {}) as Partial<LivelinePoint>;
  return typeof time === 'number' && typeof value === 'number' ? { time, value } : null;
}

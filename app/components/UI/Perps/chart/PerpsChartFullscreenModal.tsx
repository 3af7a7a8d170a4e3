import { ButtonIcon, FontWeight, Text, useTailwind, useWayOut } from '@nembra/design-system';
import {
  getPerpsDisplaySymbol,
  PERPS_EVENT_PROPERTY,
  PERPS_EVENT_VALUE,
  type PerpsPosition,
} from '@nembra/perps-controller';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelector } from 'react-redux';
import { ComponentErrorBoundary } from '~/components/UI/ComponentErrorBoundary';
import { KestlyticsEvents } from '~/core/Analytics';
import { useScreenOrientation } from '~/core/ScreenOrientation';
import { strings } from '~/locales/i18n';
import { selectPerpsAdvancedChartEnabledFlag } from '~/selectors/featureFlagController/perps';
import { ModalSafeAreaProvider } from '../frame/ModalSafeAreaProvider';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { PerpsChartSelectorsIDs as ids } from '../testIds';
import { PerpsCandlePeriods } from './CandlePeriods';
import { FULL_SCREEN_CHART, getPerpsChartAnalyticsProperties, getPerpsChartLibrary } from './chartAnalytics';
import { type CrosshairBar, toCrosshairBar } from './PerpsAdvancedChart';
import { PerpsMarketChart } from './PerpsMarketChart';
import { PerpsOHLCVBar } from './PerpsOHLCVBar';
import { useMarketCandles } from './useMarketCandles';

export type PerpsChartFullscreenModalProps = {
  isVisible: boolean;
  symbol: string;
  position?: PerpsPosition;
  onClose: () => void;
};

/** The chart in full screen, which can be rotated. */
export function PerpsChartFullscreenModal({ isVisible, ...props }: PerpsChartFullscreenModalProps) {
  useScreenOrientation({ allowLandscape: isVisible });
  useWayOut({ isOpen: isVisible, onLeave: props.onClose });
  if (!isVisible) return null;
  return (
    <View style={[StyleSheet.absoluteFill, { zIndex: 10 }]} accessibilityViewIsModal>
      <ModalSafeAreaProvider testID={ids.FULLSCREEN}>
        <FullscreenChart {...props} />
      </ModalSafeAreaProvider>
    </View>
  );
}

function FullscreenChart({ symbol, position, onClose }: Omit<PerpsChartFullscreenModalProps, 'isVisible'>) {
  const tw = useTailwind();
  const insets = useSafeAreaInsets();
  const { track } = usePerpsAnalyticsTracker();
  const chart = useMarketCandles(symbol);
  const library = getPerpsChartLibrary(useSelector(selectPerpsAdvancedChartEnabledFlag));
  const [height, setHeight] = useState(0);
  const [held, setHeld] = useState<CrosshairBar | null>(null);
  const last = chart.candles.at(-1);
  const bar = held ?? (last && toCrosshairBar(last));

  const tracked = useRef(new Set<string>());
  useEffect(() => {
    const pair = `${symbol}:${library}`;
    if (!symbol || tracked.current.has(pair)) return;
    tracked.current.add(pair);
    track(KestlyticsEvents.PERPS_SCREEN_VIEWED, {
      [PERPS_EVENT_PROPERTY.SCREEN_TYPE]: PERPS_EVENT_VALUE.SCREEN_TYPE.FULL_SCREEN_CHART,
      [PERPS_EVENT_PROPERTY.ASSET]: symbol,
      ...getPerpsChartAnalyticsProperties(library),
    });
  }, [symbol, library, track]);
  const reportFailure = () =>
    track(KestlyticsEvents.PERPS_ERROR, {
      [PERPS_EVENT_PROPERTY.ERROR_TYPE]: PERPS_EVENT_VALUE.ERROR_TYPE.WARNING,
      [PERPS_EVENT_PROPERTY.ERROR_MESSAGE]: 'Chart rendering error in fullscreen chart modal',
      [PERPS_EVENT_PROPERTY.SCREEN_TYPE]: PERPS_EVENT_VALUE.SCREEN_TYPE.FULL_SCREEN_CHART,
      ...(symbol && { [PERPS_EVENT_PROPERTY.ASSET]: symbol }),
      ...getPerpsChartAnalyticsProperties(library),
    });

  const room = { paddingTop: insets.top, paddingLeft: insets.left, paddingRight: insets.right };
  return (
    <View style={[tw('flex-1 bg-default'), room]}>
      <View style={tw('flex-row items-center justify-between border-b border-muted px-4 py-2')}>
        <Text fontWeight={FontWeight.Medium} accessibilityRole="header">
          {getPerpsDisplaySymbol(symbol)}
        </Text>
        <ButtonIcon
          iconName="Close"
          accessibilityLabel={strings('perps.chart.leave_fullscreen')}
          onPress={onClose}
          testID={ids.FULLSCREEN_CLOSE}
        />
      </View>
      <View style={tw('px-4 pt-3')}>{bar ? <PerpsOHLCVBar bar={bar} /> : null}</View>
      <View style={tw('flex-1')} onLayout={({ nativeEvent }) => setHeight(Math.floor(nativeEvent.layout.height))}>
        {height > 0 ? (
          <ComponentErrorBoundary componentLabel="PerpsChartFullscreenModal" onError={reportFailure} dontTrackAsError>
            <PerpsMarketChart
              {...chart}
              symbol={symbol}
              surface={FULL_SCREEN_CHART}
              position={position}
              height={height}
              onCrosshairDataChange={setHeld}
            />
          </ComponentErrorBoundary>
        ) : null}
      </View>
      <PerpsCandlePeriods
        asset={symbol}
        selectedPeriod={chart.period}
        onChange={chart.setPeriod}
        style={[tw('px-2 pt-2'), { paddingBottom: insets.bottom + 8 }]}
      />
    </View>
  );
}

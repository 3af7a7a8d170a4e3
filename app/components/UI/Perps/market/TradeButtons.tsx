import { Button, ButtonBase, ButtonRow, useThemeColors } from '@nembra/design-system';
import { PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE, type PerpsPosition } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { BUTTON_COLOR_VARIANTS, PERPS_BUTTON_COLOR_AB_TEST_KEY } from '~/core/ABTests';
import { KestlyticsEvents } from '~/core/Analytics';
import { useABTest } from '~/hooks/useABTest';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPerpsAdvancedChartEnabledFlag } from '~/selectors/featureFlagController/perps';
import { useParams } from '~/util/navigation/navUtils';
import { getPerpsChartLibrary } from '../chart/chartAnalytics';
import { type MarketDetailsParams, usePerpsNavigation } from '../frame/usePerpsNavigation';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { usePerpsMarketData } from '../hooks/usePerpsMarketData';
import { OnItsWayNote } from '../order/OnItsWayNote';
import { PerpsTradeButtonsSelectorsIDs as ids } from '../testIds';
import { usePerpsTradeEntry } from '../trading/usePerpsTrading';

const { MODALS } = RouteNames.PERPS;
const { DIRECTION, ERROR_TYPE, INTERACTION_TYPE, SCREEN_NAME, SCREEN_TYPE, SOURCE } = PERPS_EVENT_VALUE;

/** Buttons for a long and a short order. */
export function TradeButtons({ symbol, position }: { symbol: string; position?: PerpsPosition }) {
  const { navigate } = useNavigation<NavigationReference>();
  const { navigateToOrder } = usePerpsNavigation();
  const { track } = usePerpsAnalyticsTracker();
  const enter = usePerpsTradeEntry();
  const colors = useThemeColors();
  const { source_section, transactionActiveAbTests } = useParams<MarketDetailsParams>();
  const { marketData } = usePerpsMarketData({ asset: symbol });
  const chartLibrary = getPerpsChartLibrary(useSelector(selectPerpsAdvancedChartEnabledFlag));
  const { variant, isActive } = useABTest(PERPS_BUTTON_COLOR_AB_TEST_KEY, BUTTON_COLOR_VARIANTS);

  const trade = (direction: 'long' | 'short') =>
    enter(SOURCE.TRADE_ACTION, () => {
      if (position?.leverage.type === 'cross') {
        navigate(MODALS.ROOT, { screen: MODALS.CROSS_MARGIN_WARNING });
        track(KestlyticsEvents.PERPS_ERROR, {
          [PERPS_EVENT_PROPERTY.ERROR_TYPE]: ERROR_TYPE.VALIDATION,
          [PERPS_EVENT_PROPERTY.ERROR_MESSAGE]: 'Cross margin position detected',
          [PERPS_EVENT_PROPERTY.SCREEN_NAME]: SCREEN_NAME.PERPS_MARKET_DETAILS,
          [PERPS_EVENT_PROPERTY.SCREEN_TYPE]: SCREEN_TYPE.ASSET_DETAILS,
        });
        return;
      }
      if (isActive) {
        track(KestlyticsEvents.PERPS_UI_INTERACTION, {
          [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: INTERACTION_TYPE.TAP,
          [PERPS_EVENT_PROPERTY.ASSET]: symbol,
          [PERPS_EVENT_PROPERTY.DIRECTION]: direction === 'long' ? DIRECTION.LONG : DIRECTION.SHORT,
        });
      }
      navigateToOrder({
        direction,
        asset: symbol,
        source: SOURCE.PERP_ASSET_SCREEN,
        ...(source_section && { source_section }),
        chartLibrary,
        defaultSzDecimals: marketData?.szDecimals,
        defaultMaxLeverage: marketData?.maxLeverage,
        ...(transactionActiveAbTests?.length && { transactionActiveAbTests }),
      });
    });

  const fills = { green: colors['success-default'], red: colors['error-default'], white: undefined } as const;
  const drawButton = (direction: 'long' | 'short') => {
    const fill = fills[variant[direction]];
    const props = {
      isFullWidth: true,
      startIconName: direction === 'long' ? 'TrendUp' : 'TrendDown',
      onPress: () => void trade(direction),
      testID: direction === 'long' ? ids.LONG : ids.SHORT,
    } as const;
    const label = strings(direction === 'long' ? 'perps.trade.long' : 'perps.trade.short');
    return fill ? (
      <ButtonBase {...props} colors={{ fill, fillPressed: fill, label: colors['background-default'] ?? '' }}>
        {label}
      </ButtonBase>
    ) : (
      <Button {...props}>{label}</Button>
    );
  };
  return (
    <>
      <OnItsWayNote symbol={symbol} />
      <ButtonRow>
        {drawButton('long')}
        {drawButton('short')}
      </ButtonRow>
    </>
  );
}

/*
 * Suggests a stop loss for an isolated position that is not fully covered, and sets it with one
 * press. `suggestStopLoss` works out the price, `useIsOldEnough` holds the banner back until the
 * position has some age, and the banner shows only when both agree. A press goes through `enter`
 * to the handler, which sends the exits, and a success replaces the offer with a short
 * confirmation.
 */
import { correctedNow } from '@nembra/controller-host';
import { BannerAlert, TextButton, useTailwind } from '@nembra/design-system';
import {
  PERPS_EVENT_PROPERTY,
  PERPS_EVENT_VALUE,
  type PerpsPosition,
  STOP_LOSS_PROMPT_CONFIG,
} from '@nembra/perps-controller';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { formatPerpsPrice } from '~/util/perps';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { usePerpsLiveFills } from '../hooks/usePerpsLiveAccount';
import {
  calculatePriceForRoE,
  isStopLossSafeFromLiquidation,
  lacksStopLoss,
  toExitPrice,
  validateTPSLPrices,
} from '../maths/tpsl';
import { getPositionDirection } from '../orders/orderRules';
import { getOpeningTime } from '../position/getOpeningTime';
import { toPerpsEntryAttribution } from '../trading/derivePerpsTradeAction';
import { readTrader } from '../trading/tradeSteps';
import { usePerpsTradeEntry, usePerpsTrading } from '../trading/usePerpsTrading';

/**
 * Serves both as the least age of a position and as the length of the wait when that age is not
 * yet proven.
 */
const { PositionMinAgeMs } = STOP_LOSS_PROMPT_CONFIG;
/** In percent of the margin. */
const SUGGESTED_LOSS = -50;
const SHOWN_AFTER_SUCCESS_MS = 3_000;

/** Suggests a stop loss price at half of the margin. Undefined if the market price has already passed it. */
export function suggestStopLoss(
  position: PerpsPosition,
  currentPrice: number | undefined,
  szDecimals?: number,
): string | undefined {
  const direction = getPositionDirection(position.size);
  if (direction === 'unknown' || !currentPrice) return undefined;
  // Leverage turns the loss into a price move: half of the margin at 10x is a move of 5%, so a
  // long entered at 2,000 gets a stop loss at about 1,900, and a short at about 2,100.
  const basis = { direction, leverage: position.leverage.value, entryPrice: Number(position.entryPrice) };
  const price = toExitPrice(calculatePriceForRoE(SUGGESTED_LOSS, false, basis), szDecimals);
  // A missing price becomes 0 or NaN, and both turn into undefined here, so zero is never compared
  // as if it were a real liquidation price.
  const liquidationPrice = Number(position.liquidationPrice) || undefined;
  // The price must suit the current price and the liquidation price alike. If either check fails
  // there is no suggestion, and the banner stays hidden.
  const isUsable =
    validateTPSLPrices(undefined, price, { currentPrice, direction }) &&
    isStopLossSafeFromLiquidation(price, liquidationPrice, direction);
  return isUsable ? price : undefined;
}

/** The prompt only appears some time after the position was opened. */
function useIsOldEnough(position: PerpsPosition, isEnabled: boolean): boolean {
  const { symbol } = position;
  const { fills } = usePerpsLiveFills({ throttleMs: 1_000 });
  const openedAt = getOpeningTime(position, fills);
  // If the fills do not reveal when the position was opened, it does not count as old, and the
  // timer below decides instead.
  const isOld = openedAt !== undefined && correctedNow() - openedAt >= PositionMinAgeMs;
  // Holds the symbol the wait was for rather than a plain flag, so a finished wait for one market
  // cannot count for another in the render before the cleanup runs.
  const [readyFor, setReadyFor] = useState<string>();
  useEffect(() => {
    // No timer is needed when no prompt is wanted or the age is already proven.
    if (!isEnabled || isOld) return;
    const timer = setTimeout(() => setReadyFor(symbol), PositionMinAgeMs);
    return () => {
      clearTimeout(timer);
      // The wait begins anew after another market, or after a stop loss that has gone again.
      setReadyFor(undefined);
    };
  }, [symbol, isEnabled, isOld]);
  return isEnabled && (isOld || readyFor === symbol);
}

/** Offers to set a stop loss with one press, if the position or a part of it has none. */
export function PerpsStopLossPromptBanner({
  position,
  currentPrice,
  szDecimals,
}: {
  position: PerpsPosition;
  currentPrice?: number;
  szDecimals?: number;
}) {
  const tw = useTailwind();
  const { track } = usePerpsAnalyticsTracker();
  const { handleUpdateTPSL } = usePerpsTrading();
  const enter = usePerpsTradeEntry();
  // Remembered for the press: another account selected just before may have a position in the same market.
  const trader = readTrader();
  const { symbol, size, takeProfitPrice } = position;
  // Positions with cross margin get no prompt, whatever their stop losses.
  const isUnprotected = lacksStopLoss(position) && position.leverage.type === 'isolated';
  const isReady = useIsOldEnough(position, isUnprotected);
  const [isSetting, setSetting] = useState(false);
  const [isDone, setDone] = useState(false);
  // Tells the handler whether the banner is still mounted when its request returns. The effect
  // sets it to true again because React's Strict Mode runs the cleanup and then the effect once
  // more in development.
  const isHere = useRef(true);
  useEffect(() => {
    isHere.current = true;
    return () => {
      isHere.current = false;
    };
  }, []);
  useEffect(() => {
    if (!isDone) return;
    const timer = setTimeout(() => setDone(false), SHOWN_AFTER_SUCCESS_MS);
    return () => clearTimeout(timer);
  }, [isDone]);

  // A count above zero on a position that still lacks a stop loss means that only a part is
  // covered, which needs a different text.
  const text = position.stopLossCount > 0 ? 'perps.stop_loss_prompt.text_part' : 'perps.stop_loss_prompt.text';
  const price = suggestStopLoss(position, currentPrice, szDecimals);
  const handleSetStopLossFromBanner = async () => {
    // Stops a second press while the first is still being sent, and a press after the suggestion
    // has gone.
    if (!price || isSetting) return;
    setSetting(true);
    const source = PERPS_EVENT_VALUE.RISK_MANAGEMENT_SOURCE.STOP_LOSS_PROMPT_BANNER;
    const trackingData = {
      direction: getPositionDirection(size) === 'short' ? 'short' : 'long',
      source,
      ...toPerpsEntryAttribution({ source }),
      positionSize: Math.abs(Number(size)),
    } as const;
    // The present take profit is sent along unchanged, as this call takes both exits together.
    const { success } = await handleUpdateTPSL(position, takeProfitPrice, price, trackingData, { trader });
    if (!isHere.current) return;
    // Cleared before the result is checked, so the button can be pressed again after a failure.
    setSetting(false);
    if (!success) return;
    setDone(true);
    track(KestlyticsEvents.PERPS_UI_INTERACTION, {
      [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: PERPS_EVENT_VALUE.INTERACTION_TYPE.STOP_LOSS_ONE_CLICK_PROMPT,
      [PERPS_EVENT_PROPERTY.ASSET]: symbol,
      [PERPS_EVENT_PROPERTY.SOURCE]: PERPS_EVENT_VALUE.SOURCE.STOP_LOSS_PROMPT_BANNER,
      [PERPS_EVENT_PROPERTY.STOP_LOSS_PRICE]: price,
    });
  };

  // Has to come before the check of `isReady`: once the new stop loss arrives the position is no
  // longer unprotected, and the confirmation would vanish at once.
  if (isDone) {
    return (
      <View style={tw('py-3')}>
        <BannerAlert severity="success" description={strings('perps.stop_loss_prompt.done')} />
      </View>
    );
  }
  if (!isReady || !price) return null;
  return (
    <View style={tw('py-3')}>
      <BannerAlert
        severity="warning"
        description={strings(text, { price: formatPerpsPrice(price) })}
        endAccessory={
          <TextButton
            isDisabled={isSetting}
            onPress={() => void enter(PERPS_EVENT_VALUE.SOURCE.STOP_LOSS_PROMPT_SET_SL, handleSetStopLossFromBanner)}
          >
            {strings('perps.stop_loss_prompt.set')}
          </TextButton>
        }
        testID="perps-stop-loss-prompt"
      />
    </View>
  );
}

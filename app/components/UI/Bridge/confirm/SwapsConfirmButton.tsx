import { Button, ButtonBase, useThemeColors } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import {
  type ActiveABTestAssignment,
  SWAPS_CTA_BUTTON_COLOR_AB_KEY,
  SWAPS_CTA_BUTTON_COLOR_EXPOSURE_METADATA,
  SWAPS_CTA_BUTTON_COLOR_VARIANTS,
} from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';
import { useIsTradeUnderWay } from '~/hooks/useIsTradeUnderWay';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { useBridgeQuoteDataContext } from '../quote/BridgeQuoteDataProvider';
import { BridgeViewSelectorsIDs } from '../testIds';
import { selectTradeObstacle } from './selectTradeObstacle';
import { openTradeStop, useTradeStop } from './tradeStops';
import { useConfirmTrade } from './useConfirmTrade';
import { useIsResting } from './useIsResting';

type SwapsConfirmButtonProps = {
  /** The keypad covers the quote's details, so the first press only closes it. */
  isKeypadOpen: boolean;
  onReview(): void;
  onRefresh(): void;
  location: string | undefined;
  transactionActiveAbTests?: readonly ActiveABTestAssignment[];
};

/** Shows why the trade cannot be sent yet, or opens the necessary warnings and sends it. */
export function SwapsConfirmButton({
  isKeypadOpen,
  onReview,
  onRefresh,
  location,
  transactionActiveAbTests,
}: SwapsConfirmButtonProps) {
  const colors = useThemeColors();
  const { navigate } = useNavigation<NavigationReference>();
  const { variant } = useABTest(
    SWAPS_CTA_BUTTON_COLOR_AB_KEY,
    SWAPS_CTA_BUTTON_COLOR_VARIANTS,
    SWAPS_CTA_BUTTON_COLOR_EXPOSURE_METADATA,
  );
  const data = useBridgeQuoteDataContext();
  const { activeQuote, isExpired, isLoading } = data;
  const obstacle = useSelector((state: Parameters<typeof selectTradeObstacle>[0]) => selectTradeObstacle(state, data));
  const isUnderWay = useIsTradeUnderWay();
  const [isChecking, setIsChecking] = useState(false);
  const findStop = useTradeStop();
  const confirmTrade = useConfirmTrade();
  const meaning = isExpired ? 'refresh' : isKeypadOpen ? 'review' : 'confirm';
  const isResting = useIsResting(activeQuote, meaning);

  async function handleContinue(): Promise<void> {
    setIsChecking(true);
    const stop = await findStop(activeQuote).finally(() => setIsChecking(false));
    if (stop) openTradeStop(navigate, stop, { location, transactionActiveAbTests });
    else await confirmTrade({ shownQuote: activeQuote, location, transactionActiveAbTests });
  }

  const press = { refresh: onRefresh, review: onReview, confirm: () => void handleContinue() }[meaning];
  const isCrossChain = activeQuote && activeQuote.quote.srcChainId !== activeQuote.quote.destChainId;
  const label = {
    refresh: strings('bridge.get_new_quote'),
    review: strings('bridge.review'),
    confirm: strings(isCrossChain ? 'bridge.confirm_bridge' : 'bridge.confirm_swap'),
  }[meaning];
  const props = {
    isFullWidth: true,
    isDisabled: obstacle !== undefined || !activeQuote || (meaning === 'confirm' && isResting),
    isLoading: isUnderWay || isChecking || (isLoading && !obstacle),
    onPress: press,
    'aria-live': 'polite',
    testID: BridgeViewSelectorsIDs.CONFIRM_BUTTON,
  } as const;

  if (variant.hasSuccessColor && !props.isDisabled) {
    const fill = {
      fill: colors['success-default'] as string,
      fillPressed: colors['success-default-pressed'] as string,
    };
    return (
      <ButtonBase {...props} colors={{ ...fill, label: colors['success-inverse'] as string }}>
        {obstacle ?? label}
      </ButtonBase>
    );
  }
  return <Button {...props}>{obstacle ?? label}</Button>;
}

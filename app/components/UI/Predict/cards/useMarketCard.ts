import { useRef } from 'react';
import { useResolvedPredictEntryPoint } from '../entry/entryPoint';
import { presentOrigin } from '../entry/previewSheet';
import { type BuyPress, useBuyPress } from '../entry/useBuyPress';
import { usePredictNavigation } from '../frame/usePredictNavigation';
import type { PredictMarketCardProps } from './types';

/** The press handlers of a card. */
export function useMarketCard({
  market,
  entryPoint: ownEntryPoint,
  onCardPress,
  onBuyButtonPress,
  cardPressDisabled,
  ...origin
}: PredictMarketCardProps): { open: () => void; press: BuyPress } {
  const entryPoint = useResolvedPredictEntryPoint(ownEntryPoint);
  const { navigateToMarketDetails } = usePredictNavigation();
  const buy = useBuyPress({ market, entryPoint, onBuyButtonPress, ...presentOrigin(origin) });

  const latest = useRef(() => {});
  latest.current = () => {
    if (cardPressDisabled) return;
    onCardPress?.();
    const { id: marketId, title, image, series } = market;
    navigateToMarketDetails(
      { marketId, entryPoint, title, image, ...(series[0] && { series: series[0] }), ...presentOrigin(origin) },
      { throughRoot: true },
    );
  };
  const open = useRef(() => latest.current()).current;
  // If nothing can be bought, a press on a price opens the market.
  return { open, press: buy ?? open };
}

import {
  PredictEventValues,
  type PredictMarketRecord,
  PredictMarketStatus,
  type PredictOutcome,
  type PredictOutcomeToken,
} from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useContext, useRef } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { PredictEntryPoint } from './entryPoint';
import { ORDER_SCREENS } from './orderScreens';
import { type PredictOrigin, PreviewSheetContext, presentOrigin, usePredictPreviewSheet } from './previewSheet';
import { usePredictActionGuard } from './usePredictActionGuard';

export { takesBets } from './takesBets';

export type BuyPress = (outcome: PredictOutcome, token: PredictOutcomeToken) => void;
export type BuyTarget = { market: PredictMarketRecord; outcome: PredictOutcome; outcomeToken: PredictOutcomeToken };

const { BUY_PREVIEW } = RouteNames.PREDICT.MODALS;

/** Whether there is a sheet to bet in. */
export const useCanBet = (): boolean => useContext(PreviewSheetContext) !== undefined || BUY_PREVIEW in ORDER_SCREENS;

/** The press handler of a market's price buttons. Undefined when there is no sheet to bet in. */
export function useBuyPress({
  market,
  entryPoint,
  onBuyButtonPress,
  ...origin
}: PredictOrigin & {
  market: PredictMarketRecord;
  entryPoint: PredictEntryPoint;
  /** Can handle the press itself by returning `true`. */
  onBuyButtonPress?: (target: BuyTarget) => unknown;
}): BuyPress | undefined {
  const canBet = useCanBet();
  const { openBuySheet } = usePredictPreviewSheet();
  const { executeGuardedAction } = usePredictActionGuard({ navigation: useNavigation<NavigationReference>() });
  // Kept in a ref, so that the buttons only render again when their price changes.
  const press = useRef<BuyPress>(undefined);
  press.current = (outcome, outcomeToken) => {
    if (market.status !== PredictMarketStatus.OPEN) return;
    if (onBuyButtonPress?.({ market, outcome, outcomeToken }) === true) return;
    executeGuardedAction(() => openBuySheet({ market, outcome, outcomeToken, entryPoint, ...presentOrigin(origin) }), {
      attemptedAction: PredictEventValues.ATTEMPTED_ACTION.PREDICT,
    });
  };
  const latest = useCallback<BuyPress>((outcome, token) => press.current?.(outcome, token), []);
  return canBet ? latest : undefined;
}

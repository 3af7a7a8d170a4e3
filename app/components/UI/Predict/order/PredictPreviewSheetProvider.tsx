import { ActiveOrderState, PredictDismissalMethod } from '@nembra/predict-controller';
import { type ReactNode, useContext, useEffect, useEffectEvent, useMemo, useState } from 'react';
import { View } from 'react-native';
import { EngineHolder } from '~/core/Engine/holder';
import {
  type PredictBuySheetParams,
  type PredictPreviewSheetOperations,
  type PredictSellSheetParams,
  PreviewSheetContext,
} from '../entry/previewSheet';
import { BuySheet } from './BuySheet';
import {
  parseAnalyticsProperties,
  predictBuyPreviewDismissedViaBackRef,
  predictBuyPreviewOrderInitiatedRef,
  predictBuyPreviewSessionRef,
} from './buyPreviewMarkers';
import { SellSheet } from './SellSheet';
import { usePredictActiveOrder } from './usePredictActiveOrder';

type Shown = { buy: PredictBuySheetParams } | { sell: PredictSellSheetParams };

let dismissActive: (() => void) | undefined;

/** Closes the open sheet to buy or to sell, if there is one. */
export const dismissActivePreviewSheet = (): void => dismissActive?.();

const IN_FLIGHT: readonly unknown[] = [ActiveOrderState.DEPOSITING, ActiveOrderState.PLACING_ORDER];

/** Shows the sheets to buy and to sell over its children, unless a provider above already does. */
export function PredictPreviewSheetProvider({ children }: { children: ReactNode }) {
  const isHosted = useContext(PreviewSheetContext) !== undefined;
  return isHosted ? children : <SheetHost>{children}</SheetHost>;
}

function SheetHost({ children }: { children: ReactNode }) {
  const [shown, setShown] = useState<Shown>();
  const { activeOrder, clearOrderError } = usePredictActiveOrder();
  const buy = shown && 'buy' in shown ? shown.buy : undefined;

  const operations = useMemo<PredictPreviewSheetOperations>(
    () => ({
      // A second press while the sheet opens must not replace it.
      openBuySheet: (params) => setShown((before) => before ?? { buy: params }),
      openSellSheet: (params) => setShown((before) => before ?? { sell: params }),
      dismissPreviewSheet: () => setShown(undefined),
      isBuySheetOpen: buy !== undefined,
    }),
    [buy],
  );
  useEffect(() => {
    const dismiss = operations.dismissPreviewSheet;
    dismissActive = dismiss;
    return () => {
      if (dismissActive === dismiss) dismissActive = undefined;
    };
  }, [operations]);

  const cleanUpAfterBuy = useEffectEvent((params: PredictBuySheetParams) => {
    const { PredictController } = EngineHolder.context;
    const hasInitiated = predictBuyPreviewOrderInitiatedRef.current;
    const isInFlight = IN_FLIGHT.includes(activeOrder?.state);
    PredictController.cancelRetryablePredictBuyAttempt();
    if (!predictBuyPreviewDismissedViaBackRef.current && !hasInitiated) {
      PredictController.trackBetslipDismissed({
        analyticsProperties: parseAnalyticsProperties(params),
        dismissalMethod: PredictDismissalMethod.SWIPE,
        hadEnteredAmount: predictBuyPreviewSessionRef.hadEnteredAmount,
        timeOnScreenMs: Date.now() - predictBuyPreviewSessionRef.mountTimestamp,
        activeAbTests: params.transactionActiveAbTests,
      });
    }
    predictBuyPreviewDismissedViaBackRef.current = false;
    predictBuyPreviewOrderInitiatedRef.current = false;
    if (!isInFlight && !(hasInitiated && !activeOrder?.error)) clearOrderError();
  });
  // Cleans up however the sheet closes, also when the screens below it are removed.
  useEffect(() => {
    if (!buy) return;
    return () => {
      if (EngineHolder.isRunning) cleanUpAfterBuy(buy);
    };
  }, [buy]);

  const close = () => setShown(undefined);
  return (
    <PreviewSheetContext value={operations}>
      <View style={{ flex: 1 }}>
        {children}
        {buy ? <BuySheet params={buy} onClosed={close} /> : null}
        {shown && 'sell' in shown ? <SellSheet params={shown.sell} onClosed={close} /> : null}
      </View>
    </PreviewSheetContext>
  );
}

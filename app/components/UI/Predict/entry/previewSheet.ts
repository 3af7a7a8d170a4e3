import type {
  ActiveAbTests,
  PredictMarketRecord,
  PredictOutcome,
  PredictOutcomeToken,
  PredictPositionRecord,
} from '@nembra/predict-controller';
import type { Hex } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { createContext, useContext, useMemo } from 'react';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { PredictEntryPoint } from './entryPoint';

const { PREDICT } = RouteNames;

/** From where in the feature a screen was opened. What is not known is left out. */
export type PredictOrigin = {
  predictFeedTab?: string;
  predictScreen?: string;
  transactionActiveAbTests?: ActiveAbTests;
};

export type PredictBuySheetParams = PredictOrigin & {
  market: PredictMarketRecord;
  outcome: PredictOutcome;
  /** What is bought. */
  outcomeToken: PredictOutcomeToken;
  entryPoint: PredictEntryPoint;
};

export type PredictSellSheetParams = PredictOrigin & {
  market: PredictMarketRecord;
  position: PredictPositionRecord;
  /** Whose position it is. */
  owner: Hex | undefined;
  outcome: PredictOutcome;
  entryPoint: PredictEntryPoint;
};

export type PredictPreviewSheetOperations = {
  openBuySheet(params: PredictBuySheetParams): void;
  openSellSheet(params: PredictSellSheetParams): void;
  dismissPreviewSheet(): void;
  isBuySheetOpen: boolean;
};

/** Filled by whoever hosts the sheets in place. */
export const PreviewSheetContext = createContext<PredictPreviewSheetOperations | undefined>(undefined);

/** Opens the sheets in which bets are placed and cashed out: in place where somebody hosts them, else as screens. */
export function usePredictPreviewSheet(): PredictPreviewSheetOperations {
  const hosted = useContext(PreviewSheetContext);
  const navigation = useNavigation<NavigationReference>();
  const asScreens = useMemo(() => {
    const open = (screen: string) => (params: object) => navigation.navigate(PREDICT.ROOT, { screen, params });
    return {
      openBuySheet: open(PREDICT.MODALS.BUY_PREVIEW),
      openSellSheet: open(PREDICT.MODALS.SELL_PREVIEW),
      dismissPreviewSheet: () => undefined,
      isBuySheetOpen: false,
    };
  }, [navigation]);
  return hosted ?? asScreens;
}

/** Only what is known of an origin. */
export function presentOrigin({ predictFeedTab, predictScreen, transactionActiveAbTests }: PredictOrigin) {
  return {
    ...(predictFeedTab && { predictFeedTab }),
    ...(predictScreen && { predictScreen }),
    ...(transactionActiveAbTests?.length && { transactionActiveAbTests }),
  };
}

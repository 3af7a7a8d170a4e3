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

/** The part of the feature from which a screen was opened. Unknown values are left out. */
export type PredictOrigin = {
  predictFeedTab?: string;
  predictScreen?: string;
  transactionActiveAbTests?: ActiveAbTests;
};

export type PredictBuySheetParams = PredictOrigin & {
  market: PredictMarketRecord;
  outcome: PredictOutcome;
  /** The token to buy. */
  outcomeToken: PredictOutcomeToken;
  entryPoint: PredictEntryPoint;
};

export type PredictSellSheetParams = PredictOrigin & {
  market: PredictMarketRecord;
  position: PredictPositionRecord;
  /** The owner of the position. */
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

/** Provided by components that show the sheets over their own screens. */
export const PreviewSheetContext = createContext<PredictPreviewSheetOperations | undefined>(undefined);

/**
 * Opens the sheets to buy and to sell: over the current screen if a provider is present, else as screens of their own.
 */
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

/** Leaves out the empty values of an origin. */
export function presentOrigin({ predictFeedTab, predictScreen, transactionActiveAbTests }: PredictOrigin) {
  return {
    ...(predictFeedTab && { predictFeedTab }),
    ...(predictScreen && { predictScreen }),
    ...(transactionActiveAbTests?.length && { transactionActiveAbTests }),
  };
}

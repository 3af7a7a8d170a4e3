import type { PredictMarketRecord } from '@nembra/predict-controller';
import type { PredictEntryPoint } from '../entry/entryPoint';
import type { PredictOrigin } from '../entry/previewSheet';
import type { BuyTarget } from '../entry/useBuyPress';

export type PredictMarketCardProps = PredictOrigin & {
  market: PredictMarketRecord;
  /** It fills a cell of a row that scrolls sideways. */
  isCarousel?: boolean;
  entryPoint?: PredictEntryPoint;
  testID?: string;
  /** Hears of the press before the market opens. */
  onCardPress?: () => void;
  onBuyButtonPress?: (target: BuyTarget) => unknown;
  cardPressDisabled?: boolean;
};

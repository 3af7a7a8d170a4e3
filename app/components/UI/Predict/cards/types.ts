import type { PredictMarketRecord } from '@nembra/predict-controller';
import type { PredictEntryPoint } from '../entry/entryPoint';
import type { PredictOrigin } from '../entry/previewSheet';
import type { BuyTarget } from '../entry/useBuyPress';

export type PredictMarketCardProps = PredictOrigin & {
  market: PredictMarketRecord;
  /** True in a carousel, where the card fills its cell. */
  isCarousel?: boolean;
  entryPoint?: PredictEntryPoint;
  testID?: string;
  /** Called before the market opens. */
  onCardPress?: () => void;
  onBuyButtonPress?: (target: BuyTarget) => unknown;
  cardPressDisabled?: boolean;
};

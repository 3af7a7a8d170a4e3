import { useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import type { PredictBuySheetParams, PredictSellSheetParams } from '../entry/previewSheet';
import { BuySheet } from './BuySheet';
import { SellSheet } from './SellSheet';

/** The sheets as screens of their own, for links from outside the feature. */
export function BuyPreviewScreen() {
  return <BuySheet isScreen params={useParams<PredictBuySheetParams>()} onClosed={useCloseScreen()} />;
}

export function SellPreviewScreen() {
  return <SellSheet params={useParams<PredictSellSheetParams>()} onClosed={useCloseScreen()} />;
}

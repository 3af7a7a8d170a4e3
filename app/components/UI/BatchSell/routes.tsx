import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { BatchSellReview } from './review/BatchSellReview';
import { BatchSellTokenSelect } from './select/BatchSellTokenSelect';
import { BatchSellDefaultSlippageModal, BatchSellDestinationTokenSelectorModal } from './sheets/ChoiceSheets';
import { BatchSellFinalReviewModal } from './sheets/FinalReviewSheet';
import {
  BatchSellMinimumReceivedInfoModal,
  BatchSellNetworkFeeInfoModal,
  BatchSellPriceImpactInfoModal,
} from './sheets/InfoSheets';
import { BatchSellQuoteDetailsModal } from './sheets/QuoteDetailsSheet';

const { BRIDGE } = RouteNames;
const { MODALS } = BRIDGE;

export const BATCH_SELL_SCREENS: ScreenTable = {
  [BRIDGE.BATCH_SELL_TOKEN_SELECT]: { getComponent: () => BatchSellTokenSelect },
  [BRIDGE.BATCH_SELL_REVIEW]: { getComponent: () => BatchSellReview },
};

export const BATCH_SELL_SHEETS: ScreenTable = {
  [MODALS.BATCH_SELL_DEFAULT_SLIPPAGE_MODAL]: { getComponent: () => BatchSellDefaultSlippageModal },
  [MODALS.BATCH_SELL_DESTINATION_TOKEN_SELECTOR_MODAL]: { getComponent: () => BatchSellDestinationTokenSelectorModal },
  [MODALS.BATCH_SELL_FINAL_REVIEW_MODAL]: { getComponent: () => BatchSellFinalReviewModal },
  [MODALS.BATCH_SELL_MINIMUM_RECEIVED_INFO_MODAL]: { getComponent: () => BatchSellMinimumReceivedInfoModal },
  [MODALS.BATCH_SELL_NETWORK_FEE_INFO_MODAL]: { getComponent: () => BatchSellNetworkFeeInfoModal },
  [MODALS.BATCH_SELL_PRICE_IMPACT_INFO_MODAL]: { getComponent: () => BatchSellPriceImpactInfoModal },
  [MODALS.BATCH_SELL_QUOTE_DETAILS_MODAL]: { getComponent: () => BatchSellQuoteDetailsModal },
};

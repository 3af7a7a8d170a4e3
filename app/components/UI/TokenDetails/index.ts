export { useCopyTokenContractAddress } from './actions/useCopyTokenContractAddress';
export { useDepositEnabled } from './actions/useDepositEnabled';
export { useTokenActions } from './actions/useTokenActions';
export { formatMarketDetails } from './facts/formatMarketDetails';
export { getTokenDetails, isTronNativeToken, resolveTokenContractAddress } from './facts/getTokenDetails';
export { formatTokenPrice } from './price/formatTokenPrice';
export { getScaleLabels } from './price/getScaleLabels';
export { PriceChart } from './price/PriceChart';
export { useTokenMarket } from './price/useTokenMarket';
export { TokenDetails } from './TokenDetails';
export type * from './tables';
export {
  MARKETCLOSED_ACTIONBUTTON_CLOCKICON_TEST_ID,
  MARKETCLOSED_ACTIONBUTTON_ICON_TEST_ID,
  MARKETCLOSED_ACTIONBUTTON_LABEL_TEST_ID,
  MARKETCLOSED_ACTIONBUTTON_TEST_ID,
  MoreTokenActionsMenuTestIds,
  TokenOverviewSelectorsIDs,
} from './testIds';
export {
  type OpeningFacts,
  TokenDetailsAction,
  useTokenDetailsActionTracking,
  useTokenDetailsOpenedTracking,
} from './tracking';

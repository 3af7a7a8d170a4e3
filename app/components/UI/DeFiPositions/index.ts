export { DeFiPositionsSection } from './DeFiPositionsSection';
export {
  type DeFiPositionToken,
  mapDefiProtocolDetailsPositionV2ToToken,
  PositionTypes,
} from './details/mapDefiProtocolDetailsPositionV2ToToken';
export { DeFiPositionsList } from './list/DeFiPositionsList';
export { DefiEmptyState } from './list/DefiEmptyState';
export { DEFI_PROTOCOL_POSITION_DETAILS_BALANCE_TEST_ID, DeFiTestIds } from './testIds';
export { type DeFiPositionsView, useDeFiPositions } from './useDeFiPositions';
export { useDeFiSlice } from './useDeFiSlice';

export { createFundActionMenuNavDetails } from './modals/FundActionMenu';
export { AggregatorAmountSelectorsIDs, QuoteSelectors } from './testIds';

export { AggregatorAmountSelectorsIDs, QuoteSelectors } from './testIds';

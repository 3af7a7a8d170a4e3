export { VornTradeSelectorsIDs } from './testIds';
export { useVornDirectExchange } from './useVornDirectExchange';
export { VornSwapPage } from './VornSwapPage';

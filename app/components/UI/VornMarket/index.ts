export { VornMarketSelectorsIDs } from './testIds';
export { VornCommunityPerformance } from './VornCommunityPerformance';
export { VornOrderHistory } from './VornOrderHistory';
export { VornPriceChart } from './VornPriceChart';

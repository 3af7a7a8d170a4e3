export { VornEarningsDetailTestIds, VornPromotionViewTestIds, YieldViewTestIds } from './testIds';
export { YieldView } from './YieldView';

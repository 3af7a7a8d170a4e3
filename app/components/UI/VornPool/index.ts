export { DailyPoolSection } from './DailyPoolSection';
export { PoolRecordRow } from './PoolRecordRow';
export { PrivateClaimPanel } from './PrivateClaimPanel';
export { VornPoolSelectorsIDs } from './testIds';
export { useVornDailyPool, type VornDailyPoolInUse } from './useVornDailyPool';

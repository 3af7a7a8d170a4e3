export { StakingSection } from './StakingSection';
export { VornStakingSelectorsIDs } from './testIds';
export { useVornStaking, type VornStakingInUse } from './useVornStaking';

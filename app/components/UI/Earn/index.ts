export { stakeClaimView, stakeDepositView, stakeWithdrawalView } from './confirm/stakingViews';
export { EarnTokenSection } from './EarnTokenSection';
export { selectIsStakeableToken } from './earnTokens/isStakeableToken';
export type * from './earnTokens/types';
export { useEarnToken, useEarnTokens } from './earnTokens/useEarnTokens';
export { lendingView } from './lending/lendingViews';
export { openEarnTokenList } from './openEarnTokenList';

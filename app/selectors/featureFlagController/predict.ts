import { createGateSelector } from '~/util/remoteFeatureFlag';

export const selectPredictEnabledFlag = createGateSelector('predictEnabled');
/** Whether predictions open with the new home instead of the old feed. */
export const selectPredictHomeRedesignEnabledFlag = createGateSelector('predictHomeRedesignEnabled');
/** Whether the new home shows the whole portfolio instead of only the balance. */
export const selectPredictPortfolioModuleEnabledFlag = createGateSelector('predictPortfolioModuleEnabled');
/** Whether the feed has a tab for trending events. */
export const selectPredictHotTabEnabledFlag = createGateSelector('predictHotTabEnabled');
/** Whether the user can withdraw from the new kind of trading wallet. */
export const selectPredictDepositWalletWithdrawEnabledFlag = createGateSelector('predictDepositWalletWithdrawEnabled');
/** Whether a bet can be paid with any token, not only from the balance at the venue. */
export const selectPredictWithAnyTokenEnabledFlag = createGateSelector('predictWithAnyTokenEnabled');

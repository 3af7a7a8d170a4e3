import { createGateSelector } from '~/util/remoteFeatureFlag';

/** Whether the wallet offers predictions at all. */
export const selectPredictEnabledFlag = createGateSelector('predictEnabled');
/** Whether predictions begin with the newer home instead of the older feed. */
export const selectPredictHomeRedesignEnabledFlag = createGateSelector('predictHomeRedesignEnabled');
/** Whether that home shows the whole portfolio instead of the balance alone. */
export const selectPredictPortfolioModuleEnabledFlag = createGateSelector('predictPortfolioModuleEnabled');
/** Whether the feed has a tab for what everybody speaks of. */
export const selectPredictHotTabEnabledFlag = createGateSelector('predictHotTabEnabled');
/** Whether money can be taken out of the newer kind of trading wallet. */
export const selectPredictDepositWalletWithdrawEnabledFlag = createGateSelector('predictDepositWalletWithdrawEnabled');
/** Whether a bet can be paid with any token, and not only from the balance at the venue. */
export const selectPredictWithAnyTokenEnabledFlag = createGateSelector('predictWithAnyTokenEnabled');

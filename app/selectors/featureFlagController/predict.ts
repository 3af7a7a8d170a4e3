import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags, validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';

const isOn = (key: string) => (state: RootState) =>
  validatedVersionGatedFeatureFlag(selectRemoteFeatureFlags(state)[key]) ?? false;

/** Whether the wallet offers predictions at all. */
export const selectPredictEnabledFlag = isOn('predictEnabled');
/** Whether predictions begin with the newer home instead of the older feed. */
export const selectPredictHomeRedesignEnabledFlag = isOn('predictHomeRedesignEnabled');
/** Whether that home shows the whole portfolio instead of the balance alone. */
export const selectPredictPortfolioModuleEnabledFlag = isOn('predictPortfolioModuleEnabled');
/** Whether the feed has a tab for what everybody speaks of. */
export const selectPredictHotTabEnabledFlag = isOn('predictHotTabEnabled');
/** Whether money can be taken out of the newer kind of trading wallet. */
export const selectPredictDepositWalletWithdrawEnabledFlag = isOn('predictDepositWalletWithdrawEnabled');
/** Whether a bet can be paid with any token, and not only from the balance at the venue. */
export const selectPredictWithAnyTokenEnabledFlag = isOn('predictWithAnyTokenEnabled');

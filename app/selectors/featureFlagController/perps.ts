import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags, validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';

const isOn = (key: string) => (state: RootState) =>
  validatedVersionGatedFeatureFlag(selectRemoteFeatureFlags(state)[key]) ?? false;

/** Whether the wallet offers perpetuals at all. */
export const selectPerpsEnabledFlag = isOn('perpsEnabled');
/** Whether the list of markets comes from the terminal, which knows categories and when a market was listed. */
export const selectPerpsTerminalBackendEnabledFlag = isOn('perpsTerminalBackendEnabled');
/** Whether the perps home has the newer watchlist, which suggests markets. */
export const selectPerpsWatchlistEnabledFlag = isOn('perpsWatchlistEnabled');
/** Whether markets are drawn by the advanced chart. */
export const selectPerpsAdvancedChartEnabledFlag = isOn('perpsAdvancedChartEnabled');
/** Whether there are more exchanges than one, and networks to choose from. */
export const selectPerpsMyxProviderEnabledFlag = isOn('perpsMyxProviderEnabled');
/** Whether perps have trouble that the user should know of. */
export const selectPerpsServiceInterruptedFlag = isOn('perpsServiceInterrupted');
/** Whether the wallet's home tells of perps once. */
export const selectPerpsGtmModalEnabledFlag = isOn('perpsGtmModalEnabled');

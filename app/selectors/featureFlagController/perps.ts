import { createGateSelector } from '~/util/remoteFeatureFlag';

/** Whether the wallet offers perpetuals at all. */
export const selectPerpsEnabledFlag = createGateSelector('perpsEnabled');
/** Whether the list of markets comes from the terminal, which knows categories and when a market was listed. */
export const selectPerpsTerminalBackendEnabledFlag = createGateSelector('perpsTerminalBackendEnabled');
/** Whether the perps home has the newer watchlist, which suggests markets. */
export const selectPerpsWatchlistEnabledFlag = createGateSelector('perpsWatchlistEnabled');
/** Whether markets are drawn by the advanced chart. */
export const selectPerpsAdvancedChartEnabledFlag = createGateSelector('perpsAdvancedChartEnabled');
/** Whether there are more exchanges than one, and networks to choose from. */
export const selectPerpsMyxProviderEnabledFlag = createGateSelector('perpsMyxProviderEnabled');
/** Whether perps have trouble that the user should know of. */
export const selectPerpsServiceInterruptedFlag = createGateSelector('perpsServiceInterrupted');
/** Whether the wallet's home tells of perps once. */
export const selectPerpsGtmModalEnabledFlag = createGateSelector('perpsGtmModalEnabled');

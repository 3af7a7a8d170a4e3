import { createGateSelector } from '~/util/remoteFeatureFlag';

export const selectPerpsEnabledFlag = createGateSelector('perpsEnabled');
/** Whether the list of markets comes from the terminal API, which also provides categories and listing dates. */
export const selectPerpsTerminalBackendEnabledFlag = createGateSelector('perpsTerminalBackendEnabled');
/** Whether the perps home has the newer watchlist, which suggests markets. */
export const selectPerpsWatchlistEnabledFlag = createGateSelector('perpsWatchlistEnabled');
export const selectPerpsAdvancedChartEnabledFlag = createGateSelector('perpsAdvancedChartEnabled');
/** Whether the user can choose between several exchanges and networks. */
export const selectPerpsMyxProviderEnabledFlag = createGateSelector('perpsMyxProviderEnabled');
/** Whether perps have a disruption that the user should know about. */
export const selectPerpsServiceInterruptedFlag = createGateSelector('perpsServiceInterrupted');
/** Whether the home screen introduces perps once. */
export const selectPerpsGtmModalEnabledFlag = createGateSelector('perpsGtmModalEnabled');

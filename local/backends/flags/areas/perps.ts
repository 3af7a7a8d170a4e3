const on = { enabled: true, minimumVersion: '0.0.0' };

export const perpsFlags = {
  perpsEnabled: on,
  perpsTerminalBackendEnabled: on,
  perpsWatchlistEnabled: on,
  perpsAdvancedChartEnabled: on,
  perpsMyxProviderEnabled: on,
  // The local world says that it is in New York, which the list of the build blocks.
  perpsGeoBlockedRegions: 'JP',
  perpsHip3Enabled: true,
  perpsHip3AllowlistMarkets: ['xyz'],
  perpsHip3BlocklistMarkets: ['xyz:SP500'],
};

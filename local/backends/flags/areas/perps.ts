const on = { enabled: true, minimumVersion: '0.0.0' };

export const perpsFlags = {
  perpsEnabled: on,
  perpsTerminalBackendEnabled: on,
  perpsWatchlistEnabled: on,
  perpsAdvancedChartEnabled: on,
  perpsMyxProviderEnabled: on,
  // The local geolocation answers New York, which the build's own list blocks.
  perpsGeoBlockedRegions: 'JP',
  perpsHip3Enabled: true,
  perpsHip3AllowlistMarkets: ['xyz'],
  perpsHip3BlocklistMarkets: ['xyz:SP500'],
};

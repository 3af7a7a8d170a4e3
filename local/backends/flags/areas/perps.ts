export const perpsFlags = {
  // The local world says that it is in New York, which the list of the build blocks.
  perpsGeoBlockedRegions: 'JP',
  perpsHip3Enabled: true,
  perpsHip3AllowlistMarkets: ['xyz'],
  perpsHip3BlocklistMarkets: ['xyz:SP500'],
};

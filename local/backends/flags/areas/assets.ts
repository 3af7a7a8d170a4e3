/**
 * Settings for asset features, in differing shapes: plain booleans, a bare version number, and
 * objects whose switch is called `enabled`, or `value` for the web socket. Copying a neighbour's
 * shape may therefore not fit.
 */
export const assetsFlags = {
  assetsUnifyState: { enabled: true, featureVersion: '1', tracesEnabled: false, deprecatedControllers: [] },
  assetsAccountApiVersion: 6,
  assetsDefiPositionsEnabled: true,
  defiControllerV2: { enabled: true, pollInterval: 2000 },
  rwaTokensEnabled: true,
  backendWebSocketConnection: { value: true },
  assetsGlobalWatchlistV1: { enabled: true, minimumVersion: '1.0.0' },
  tokenDetailsAdvancedChart: { enabled: true, minimumVersion: '1.0.0' },
  tokenDetailsOhlcvWsIntegration: { enabled: true, minimumVersion: '1.0.0' },
  tokenDetailsTechnicalIndicators: { enabled: true, minimumVersion: '1.0.0' },
  tokenListSecurityBadges: { enabled: true, minimumVersion: '1.0.0' },
};

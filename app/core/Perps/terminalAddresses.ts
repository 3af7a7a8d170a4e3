import { buildSettings } from '~/platform/build-settings';

/** Where this build reads how the markets are described. */
export const resolveTerminalApiUrl = (): string => `${buildSettings.perpsTerminalUrl}/v1/perpetuals`;

/** The same markets with prices, from the same back end. */
export const getTerminalGlobalSnapshotUrl = (marketDataUrl = resolveTerminalApiUrl()): string =>
  marketDataUrl.replace('/v1/perpetuals', '/v2/perpetuals');

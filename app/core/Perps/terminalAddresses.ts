import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { selectPerpsTerminalBackendEnabledFlag } from '~/selectors/featureFlagController/perps';

/** Whether the terminal may be asked for markets. Otherwise only the exchange is. */
export const isTerminalOn = (): boolean =>
  ReduxService.hasStore && selectPerpsTerminalBackendEnabledFlag(ReduxService.store.getState());

/** Where this build reads how the markets are described. */
export const resolveTerminalApiUrl = (): string => `${buildSettings.perpsTerminalUrl}/v1/perpetuals`;

/** The same markets with prices, from the same back end. */
export const getTerminalGlobalSnapshotUrl = (marketDataUrl = resolveTerminalApiUrl()): string =>
  marketDataUrl.replace('/v1/perpetuals', '/v2/perpetuals');

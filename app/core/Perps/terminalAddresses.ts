import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { selectPerpsTerminalBackendEnabledFlag } from '~/selectors/featureFlagController/perps';

/** Whether markets may be read from the terminal back end. Otherwise only the exchange is used. */
export const isTerminalOn = (): boolean =>
  ReduxService.hasStore && selectPerpsTerminalBackendEnabledFlag(ReduxService.store.getState());

/** This build's address for market descriptions. */
export const resolveTerminalApiUrl = (): string => `${buildSettings.perpsTerminalUrl}/v1/perpetuals`;

/** The address for markets with prices, on the same back end. */
export const getTerminalGlobalSnapshotUrl = (marketDataUrl = resolveTerminalApiUrl()): string =>
  marketDataUrl.replace('/v1/perpetuals', '/v2/perpetuals');

import type { GetSimulationConfig } from '@nembra/transaction-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';

/** The service that runs transactions on trial, where the wallet may ask services at all. */
export const getSimulationConfig: GetSimulationConfig = (chainId) =>
  selectBasicFunctionalityEnabled(ReduxService.store.getState())
    ? { url: `${buildSettings.simulationUrl}/${Number(chainId)}` }
    : undefined;

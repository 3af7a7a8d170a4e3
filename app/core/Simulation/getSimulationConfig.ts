import type { GetSimulationConfig } from '@nembra/transaction-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';

/** Returns the address of the simulation service, unless outside services are switched off. */
export const getSimulationConfig: GetSimulationConfig = (chainId) =>
  selectBasicFunctionalityEnabled(ReduxService.store.getState())
    ? { url: `${buildSettings.simulationUrl}/${Number(chainId)}` }
    : undefined;

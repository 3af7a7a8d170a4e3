export { getDefaultSelectedNetworkControllerState, SelectedNetworkController } from './SelectedNetworkController';
export type * from './types';

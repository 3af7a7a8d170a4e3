/** Keeps which network each connected site is on. */

export { getDefaultSelectedNetworkControllerState, SelectedNetworkController } from './SelectedNetworkController';
export type * from './types';

/** Keeps which network is selected, of EVM and other chains alike. */

export { getDefaultMultichainNetworkControllerState, MultichainNetworkController } from './MultichainNetworkController';
export { MultichainNetworkService, type NetworkActivity } from './MultichainNetworkService';
export {
  AVAILABLE_MULTICHAIN_NETWORK_CONFIGURATIONS,
  MULTICHAIN_NETWORK_DECIMAL_PLACES,
  NON_EVM_TESTNET_IDS,
} from './multichainNetworks';
export type * from './types';

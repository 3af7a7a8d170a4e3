export { addPopularNetwork, type NetworkToAdd, toNetworkConfiguration } from './addPopularNetwork';
export { ensureNetworkExists } from './ensureNetworkExists';
export {
  findBlockExplorerForNonEvmAccount,
  getMultichainBlockExplorer,
  type MultichainBlockExplorer,
} from './multichainBlockExplorer';
export { handleNetworkSwitch, onNonEvmNetworkChange, onSetRpcTarget, switchNetwork } from './switchNetwork';

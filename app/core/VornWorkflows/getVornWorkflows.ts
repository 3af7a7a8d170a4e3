import { perVornWallet } from '~/core/VornWallet';
import { VornWorkflows } from './VornWorkflows';

/** All screens share these workflows, so that two screens with the same order pay it only once. */
export const getVornWorkflows = perVornWallet(({ config, wallet }, watch) => {
  const contextKey = [wallet.toLowerCase(), config.chainId, config.networkProfile].join(':');
  return new VornWorkflows({ config, wallet, contextKey }, watch);
});

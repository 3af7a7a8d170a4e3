import { perVornWallet } from '~/core/VornWallet';
import { VornWorkflows } from './VornWorkflows';

/** All screens share them: two that show the same order pay it once. */
export const getVornWorkflows = perVornWallet(({ config, wallet }, watch) => {
  const contextKey = [wallet.toLowerCase(), config.chainId, config.networkProfile].join(':');
  return new VornWorkflows({ config, wallet, contextKey }, watch);
});

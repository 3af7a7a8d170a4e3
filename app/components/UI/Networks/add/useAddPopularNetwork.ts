import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';
import type { PopularNetwork } from '~/util/networks';
import { addNetworkWithoutSwitching, switchToAddedNetwork, trackPopularNetworkAdded } from './addNetwork';
import { toNetworkToApprove } from './NetworkToApprove';

/**
 * Returns a function that adds a network of the wallet's own list and switches to it, without asking. It reports its
 * own errors.
 */
export function useAddPopularNetwork() {
  return addAndSwitch;
}

async function addAndSwitch(popular: PopularNetwork): Promise<void> {
  const network = toNetworkToApprove(popular);
  try {
    const stored = await addNetworkWithoutSwitching(network);
    trackPopularNetworkAdded(network);
    await switchToAddedNetwork(stored, network.rpcUrl);
  } catch (error) {
    AppLogger.error(error, 'A popular network could not be added');
    showAlert({ title: strings('networks.add_failed') });
  }
}

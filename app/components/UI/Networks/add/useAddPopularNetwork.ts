import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';
import type { PopularNetwork } from '~/util/networks';
import { addNetworkWithoutSwitching, switchToAddedNetwork, trackPopularNetworkAdded } from './addNetwork';
import { toNetworkToApprove } from './NetworkToApprove';

/** Gives the way to add one of the wallet's own list without a question, and to switch to it. It tells of a failure itself. */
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

import type { NetworkClientId, Provider } from '@nembra/network-controller';
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { EngineHolder } from '~/core/Engine/holder';
import { addPopularNetwork } from '~/core/Networks';
import { getVornNetworkFingerprint, toVornWalletNetwork } from '~/util/vorn';
import { VornPaymentError } from '~/util/vorn/transactions';

export type VornNetworkClient = { networkClientId: NetworkClientId; provider: Provider };

/**
 * Returns the wallet's client for the VORN chain. Throws while the wallet does not have that chain. With
 * `isToBeAsked`, it first requests the newest block: it then also throws while no node answers, and later reads are
 * not older than that block. `check` runs before it returns, and can stop it by throwing.
 */
export async function requireVornNetworkClient(
  { chainHex }: VornPublicConfig,
  isToBeAsked = false,
  check: () => void = () => undefined,
): Promise<VornNetworkClient> {
  const { NetworkController } = EngineHolder.context;
  const networkClientId = NetworkController.findNetworkClientIdByChainId(chainHex);
  const { provider, blockTracker } = NetworkController.getNetworkClientById(networkClientId);
  if (isToBeAsked) {
    await blockTracker.checkForLatestBlock().catch(() => {
      throw new VornPaymentError('RPC_UNAVAILABLE', 'No node of the VORN network answers');
    });
  }
  check();
  return { networkClientId, provider };
}

/** Adds the VORN chain, shows it with the other networks, and makes sure that its node serves that chain. */
export async function connectVornNetwork(
  config: VornPublicConfig,
  { assertCurrent, readConfig }: { assertCurrent(): void; readConfig(): VornPublicConfig | undefined },
): Promise<VornNetworkClient> {
  const fingerprint = getVornNetworkFingerprint(config);
  await addPopularNetwork(toVornWalletNetwork(config), false);
  assertCurrent();
  const { NetworkEnablementController } = EngineHolder.context;
  if (!NetworkEnablementController.isNetworkEnabled(config.chainHex)) {
    NetworkEnablementController.enableAllPopularNetworks();
  }
  return requireVornNetworkClient(config, true, () => {
    assertCurrent();
    const current = readConfig();
    if (!current || getVornNetworkFingerprint(current) !== fingerprint) {
      throw new Error('VORN network configuration changed');
    }
  });
}

/*
 * Finds out on which chains an account can run atomic batches. The supported chains are narrowed
 * to the requested ones and then checked in parallel, where each check joins the account's upgrade
 * state with the address of the upgrade contract. A chain whose check fails is logged and left
 * out, so its absence does not prove that it lacks support.
 */
import { type Hex, rpcErrors } from '@nembra/primitives';
import { isAccountUpgradedToEIP7702 } from '../eip7702/delegation';
import type { TransactionControllerMessenger } from '../messenger';
import type { AtomicBatchSupport } from '../types';
import { getEIP7702SupportedChains, getEIP7702UpgradeContractAddress } from '../utils/flags';
import { projectLogger } from '../utils/log';

export const ERROR_MESSAGE_NO_PUBLIC_KEY = 'EIP-7702 public key not specified';

/** Returns for each chain whether the account runs batches now, and the contract that an upgrade would delegate to. */
export async function isAtomicBatchSupported({
  address,
  chainIds,
  messenger,
  publicKeyEIP7702: publicKey,
}: {
  address: Hex;
  chainIds?: Hex[];
  messenger: TransactionControllerMessenger;
  publicKeyEIP7702: string | undefined;
}): Promise<AtomicBatchSupport[]> {
  if (!publicKey) throw rpcErrors.internal(ERROR_MESSAGE_NO_PUBLIC_KEY);
  const supportedChains = getEIP7702SupportedChains({ messenger });
  // Without `chainIds` all supported chains are checked, while an empty list gives an empty
  // result. Ids are compared as exact strings.
  const chains = chainIds ? supportedChains.filter((chainId) => chainIds.includes(chainId)) : supportedChains;
  const results = await Promise.all(
    chains.map(async (chainId) => {
      // Caught per chain, because one rejection would make Promise.all reject and lose the results
      // of the other chains.
      try {
        const networkClientId = messenger.call('NetworkController:findNetworkClientIdByChainId', chainId);
        return {
          chainId,
          ...(await isAccountUpgradedToEIP7702({ address, chainId, publicKey, messenger, networkClientId })),
          upgradeContractAddress: await getEIP7702UpgradeContractAddress({ chainId, messenger, publicKey }),
        };
      } catch (error) {
        projectLogger('Error checking atomic batch support', chainId, error);
        return undefined;
      }
    }),
  );
  const supports = results.filter((result) => result !== undefined);
  projectLogger('Atomic batch supported results', supports);
  return supports;
}

import type { Hex, Json } from '@nembra/primitives';
import type { SendCallsHooks } from './types';
import { canUpgrade } from './validation';

export type CapabilitiesHooks = Pick<
  SendCallsHooks,
  'isAtomicBatchSupported' | 'getDismissSmartAccountSuggestionEnabled' | 'isAuxiliaryFundsSupported'
> & { getKeyringType(address: Hex): string | undefined };

/**
 * Returns by chain what an account can do beyond plain transactions. Chains without any such capability are left out.
 */
export async function getCapabilities(
  hooks: CapabilitiesHooks,
  address: Hex,
  chainIds: Hex[],
): Promise<Record<string, Json>> {
  // A hardware account may have been upgraded elsewhere, but this wallet runs no batches for it.
  if (!canUpgrade(hooks.getKeyringType(address))) return {};
  const supports = await hooks.isAtomicBatchSupported({ address, chainIds });
  const isUpgradable = !hooks.getDismissSmartAccountSuggestionEnabled();
  return Object.fromEntries(
    supports.flatMap(({ chainId, delegationAddress, isSupported, upgradeContractAddress }) => {
      const canBecome = !delegationAddress && isUpgradable && Boolean(upgradeContractAddress);
      if (!isSupported && !canBecome) return [];
      const capabilities: Record<string, Json> = { atomic: { status: isSupported ? 'supported' : 'ready' } };
      if (hooks.isAuxiliaryFundsSupported(chainId)) capabilities.auxiliaryFunds = { supported: true };
      return [[chainId, capabilities]];
    }),
  );
}

import { type CaipChainId, isCaipChainId, isHex, toEvmCaipChainId } from '@nembra/primitives';
import type { FeatureFlags } from '@nembra/remote-feature-flag-controller';

const BALANCES_FLAG = 'assetsAccountApiBalances';
const VERSION_FLAG = 'assetsAccountApiVersion';

/** The feature flags that select the chains to read from the accounts service. Equal lists mean equal behaviour. */
export function getMigrationStages(flags: FeatureFlags): string[] {
  return [`version ${getAccountsApiVersion(flags)}`, ...(readChains(flags) ?? ['every chain'])];
}

/** Without a list in the flags, every chain that the service supports is read from it. */
export function shouldSupportChain(chainId: CaipChainId, flags: FeatureFlags): boolean {
  return readChains(flags)?.includes(chainId) ?? true;
}

export function getAccountsApiVersion(flags: FeatureFlags): 5 | 6 {
  return flags[VERSION_FLAG] === 6 ? 6 : 5;
}

/** The flag contains hex or CAIP-2 chain ids. */
function readChains(flags: FeatureFlags): CaipChainId[] | undefined {
  const listed = flags[BALANCES_FLAG];
  if (!Array.isArray(listed)) return undefined;
  return listed.flatMap((chainId) => {
    if (isHex(chainId)) return toEvmCaipChainId(chainId);
    return isCaipChainId(chainId) ? chainId : [];
  });
}

import type { Hex } from '@nembra/primitives';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectKusdTokenRegistrationChainIds, selectSelectedEvmAddress } from '~/selectors/kusd';
import { AppLogger } from '~/util/logger';
import { retryWithExponentialDelay } from '~/util/retryWithExponentialDelay';
import { ensureKusdTokenRegistered } from '../conversion/ensureKusdTokenRegistered';

const RETRIES = 2;

/** Adds kUSD to the account's token list on each chain where some of it arrives. */
export function useEnsureKusdTokenRegistered(): void {
  const chainIds = useSelector(selectKusdTokenRegistrationChainIds);
  const address = useSelector(selectSelectedEvmAddress);
  useEffect(() => {
    if (!address) return;
    registerKusdTokens(chainIds).catch((error) =>
      AppLogger.error(error, '[kUSD] Unexpected error in registerKusdTokens'),
    );
  }, [chainIds, address]);
}

async function registerKusdTokens(chainIds: readonly Hex[]): Promise<void> {
  for (const chainId of chainIds) {
    try {
      const networkClientId = EngineHolder.context.NetworkController.findNetworkClientIdByChainId(chainId);
      await retryWithExponentialDelay(() => ensureKusdTokenRegistered({ chainId, networkClientId }), RETRIES);
    } catch (error) {
      AppLogger.error(error, `[kUSD] Failed to register kUSD token for chain ${chainId}`);
    }
  }
}

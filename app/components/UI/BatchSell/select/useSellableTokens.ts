import type { BridgeToken } from '@nembra/bridge-controller';
import { useMemo } from 'react';
import { useTokensWithBalance } from '~/hooks/useTokensWithBalance';
import { isSameBridgeToken } from '~/util/swaps';
import { BATCH_SELL_DESTINATION_TOKENS, getBatchSellDestinationToken, SUPPORTED_BATCH_SELL_CHAIN_IDS } from './tokens';

/** The tokens that can be sold together. Native coins are left out, because they pay the fees. */
export function useSellableTokens(): BridgeToken[] {
  const held = useTokensWithBalance({ chainIds: SUPPORTED_BATCH_SELL_CHAIN_IDS });
  return useMemo(
    () =>
      held.filter((token) => {
        const destination = getBatchSellDestinationToken(token.chainId, BATCH_SELL_DESTINATION_TOKENS);
        const isCoin = token.assetId?.includes('/slip44:');
        const isVorn = token.symbol.toUpperCase() === 'VORN';
        return destination && !isCoin && !isVorn && !isSameBridgeToken(token, destination);
      }),
    [held],
  );
}

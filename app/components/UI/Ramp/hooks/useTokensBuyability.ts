/*
 * Matches the caller's tokens against the controller's token list and returns a lookup table,
 * whose keys come from `getTokenBuyabilityKey`.
 */
import { formatAddressToAssetId } from '@nembra/primitives';
import { useMemo } from 'react';
import { resolveRampControllerAssetId } from '~/util/ramps';
import { useRampsTokens } from './useRampsCatalogue';

type TokenReference = { address: string; chainId: string };

/**
 * Lower case makes the lookup ignore how an address is written: chain `eip155:1` and address
 * `0xAB` give `eip155:1:0xab`.
 */
export const getTokenBuyabilityKey = ({ address, chainId }: TokenReference): string =>
  `${chainId}:${address}`.toLowerCase();

/** Which of the given tokens can be bought in the user's region. */
export function useTokensBuyability(tokens: readonly TokenReference[]): {
  buyabilityByTokenKey: Record<string, boolean>;
  isLoading: boolean;
} {
  const { tokens: offered, isLoading } = useRampsTokens();
  return useMemo(() => {
    const listed = offered?.allTokens ?? [];
    // Only an explicit false excludes a token; one without the flag counts as sold.
    const sold = new Set(listed.flatMap(({ assetId, tokenSupported }) => (tokenSupported === false ? [] : [assetId])));
    const entries = tokens.map((token) => {
      const assetId = formatAddressToAssetId(token.address, token.chainId);
      // A token that has no asset id is reported as not buyable.
      const isSold = Boolean(assetId && sold.has(resolveRampControllerAssetId(assetId, listed)));
      return [getTokenBuyabilityKey(token), isSold] as const;
    });
    // Until the list arrives, every entry is false, so check `isLoading` before trusting a false.
    return { buyabilityByTokenKey: Object.fromEntries(entries), isLoading: isLoading || offered === null };
  }, [tokens, offered, isLoading]);
}

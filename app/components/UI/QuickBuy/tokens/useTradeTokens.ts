import type { BridgeToken } from '@nembra/bridge-controller';
import { getHexEvmChainId, isNonEvmChainId } from '@nembra/primitives';
import { useCallback, useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useTokensWithBalance } from '~/hooks/useTokensWithBalance';
import { selectEnabledSourceChains } from '~/selectors/bridge';
import { selectEVMEnabledNetworks, selectNonEVMEnabledNetworks } from '~/selectors/networkEnablementController';
import { getReceiveTokenCandidates } from './defaults';
import { getTokenKey, isSameAsset } from './identity';

/** Returns a function that tells whether the wallet shows a network. */
export function useNetworkEnabledPredicate(): (chainId: string | undefined) => boolean {
  const evm = useSelector(selectEVMEnabledNetworks);
  const others = useSelector(selectNonEVMEnabledNetworks);
  return useCallback(
    (chainId) => {
      if (!chainId) return false;
      if (isNonEvmChainId(chainId)) return others.some((enabled) => enabled === chainId);
      return evm.some((enabled) => enabled.toLowerCase() === getHexEvmChainId(chainId)?.toLowerCase());
    },
    [evm, others],
  );
}

/** The account's tokens that can pay, sorted by value. Hidden tokens are left out. */
export function usePayWithTokens(target: BridgeToken | undefined): BridgeToken[] {
  const chains = useSelector(selectEnabledSourceChains);
  const chainIds = useMemo((): string[] => chains.map(({ chainId }) => chainId), [chains]);
  const held = useTokensWithBalance({ chainIds });
  return useMemo(
    () => held.filter((token) => !isVorn(token) && !(target && isSameAsset(token, target))),
    [held, target],
  );
}

/** The tokens for which a token can be sold, with the account's balances. */
export function useReceiveTokens(soldToken: BridgeToken | undefined): BridgeToken[] {
  const isEnabled = useNetworkEnabledPredicate();
  const chains = useSelector(selectEnabledSourceChains);
  const chainIds = useMemo((): string[] => chains.map(({ chainId }) => chainId), [chains]);
  const held = useTokensWithBalance({ chainIds });
  const soldChainId = soldToken?.chainId;
  return useMemo(() => {
    const offered = getReceiveTokenCandidates(soldChainId).filter(
      ({ chainId }) => chainIds.includes(chainId) && (chainId === soldChainId || isEnabled(chainId)),
    );
    return offered
      .filter((token) => !soldToken || !isSameAsset(token, soldToken))
      .map((token) => ({ ...token, ...resolveLiveTokenBalance(token, held) }));
  }, [soldToken, soldChainId, chainIds, isEnabled, held]);
}

/** The balance from the latest list, or else the one stored with the token. */
export function resolveLiveTokenBalance(token: BridgeToken | undefined, fresh: readonly BridgeToken[]) {
  if (!token) return undefined;
  const live = fresh.find((one) => getTokenKey(one) === getTokenKey(token)) ?? token;
  const { balance, balanceFiat, tokenFiatAmount, currencyExchangeRate } = live;
  return { balance, balanceFiat, tokenFiatAmount, currencyExchangeRate };
}

/** VORN is bought and redeemed on its own screens. */
export const isVorn = ({ symbol }: Pick<BridgeToken, 'symbol'>): boolean => symbol.toUpperCase() === 'VORN';

import type { BridgeToken } from '@nembra/bridge-controller';
import { getHexEvmChainId, isNonEvmChainId } from '@nembra/primitives';
import { useCallback, useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useTokensWithBalance } from '~/hooks/useTokensWithBalance';
import { selectEnabledSourceChains } from '~/selectors/bridge';
import { selectEVMEnabledNetworks, selectNonEVMEnabledNetworks } from '~/selectors/networkEnablementController';
import { getReceiveTokenCandidates } from './defaults';
import { getTokenKey, isSameAsset } from './identity';

/** Tells whether the user has a network in sight. */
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

/** What the account can pay for a token with, the dearest first. What the user has hidden is not among it. */
export function usePayWithTokens(target: BridgeToken | undefined): BridgeToken[] {
  const chains = useSelector(selectEnabledSourceChains);
  const chainIds = useMemo((): string[] => chains.map(({ chainId }) => chainId), [chains]);
  const held = useTokensWithBalance({ chainIds });
  return useMemo(
    () => held.filter((token) => !isVorn(token) && !(target && isSameAsset(token, target))),
    [held, target],
  );
}

/** What a token can be sold for, with what the account has of it already. */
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

/** What the latest list knows of a token, else what the token brought along. */
export function resolveLiveTokenBalance(token: BridgeToken | undefined, fresh: readonly BridgeToken[]) {
  if (!token) return undefined;
  const live = fresh.find((one) => getTokenKey(one) === getTokenKey(token)) ?? token;
  const { balance, balanceFiat, tokenFiatAmount, currencyExchangeRate } = live;
  return { balance, balanceFiat, tokenFiatAmount, currencyExchangeRate };
}

/** It is bought and redeemed on pages of its own. */
export const isVorn = ({ symbol }: Pick<BridgeToken, 'symbol'>): boolean => symbol.toUpperCase() === 'VORN';

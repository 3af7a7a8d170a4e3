import { calcLatestSrcBalance } from '@nembra/bridge-controller';
import {
  type CaipAssetType,
  formatChainIdToCaip,
  formatChainIdToHex,
  isDecimalAmount,
  isNonEvmChainId,
  toTokenMinimalUnit,
} from '@nembra/primitives';
import { skipToken, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { formatUnits } from 'viem';
import { MINUTE } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { selectAssetsBalance } from '~/selectors/assets/assetsState';
import type { RootState } from '~/store/types';

type BalanceRequest = {
  address?: string;
  chainId?: string;
  decimals?: number;
  /** The known balance in whole tokens. It is used for non-EVM tokens. */
  balance?: string;
  /** A new value reads the balance again. */
  refreshKey?: number | string;
};

export type LatestBalance = { displayBalance: string; atomicBalance: bigint };

/** The selected account's current balance of a token, read from the chain. Undefined until the chain has responded. */
export function useLatestBalance({
  address,
  chainId,
  decimals,
  balance,
  refreshKey,
}: BalanceRequest): LatestBalance | undefined {
  const findAccount = useSelector(selectSelectedInternalAccountByScope);
  const isNonEvm = chainId !== undefined && isNonEvmChainId(chainId);
  const { id, address: account } = (chainId && findAccount(formatChainIdToCaip(chainId))) || {};
  // For non-EVM chains, use the wallet's stored balance: the one that was passed with the token may be old or missing.
  const kept = useSelector((state: RootState) =>
    isNonEvm && id ? selectAssetsBalance(state)[id]?.[address as CaipAssetType]?.amount : undefined,
  );
  const known = kept ?? balance;
  const canRead = !isNonEvm && address && chainId && account && decimals !== undefined;
  const { data } = useQuery({
    queryKey: ['latest-balance', account, chainId, address, balance, refreshKey],
    queryFn: canRead ? () => readLatestBalance(account, address, chainId) : skipToken,
    staleTime: 0,
    gcTime: MINUTE,
    // The user may return to a form hours later, and the maximum amount must not use the old balance.
    refetchOnWindowFocus: true,
  });
  return useMemo(() => {
    if (decimals === undefined) return undefined;
    if (isNonEvm) {
      return isDecimalAmount(known)
        ? { displayBalance: known, atomicBalance: toTokenMinimalUnit(known, decimals) }
        : undefined;
    }
    return data === undefined || data === null
      ? undefined
      : { displayBalance: formatUnits(BigInt(data), decimals), atomicBalance: BigInt(data) };
  }, [known, data, decimals, isNonEvm]);
}

/** Reads a balance from the chain, in the token's smallest unit. */
export async function readLatestBalance(account: string, address: string, chainId: string): Promise<string | null> {
  const { NetworkController } = EngineHolder.context;
  const networkClientId = NetworkController.findNetworkClientIdByChainId(formatChainIdToHex(chainId));
  const { blockTracker, provider } = NetworkController.getNetworkClientById(networkClientId);
  // Reads are cached per block, so fetch the latest block first.
  await blockTracker.checkForLatestBlock();
  return (await calcLatestSrcBalance(provider, account, address, chainId))?.toString() ?? null;
}

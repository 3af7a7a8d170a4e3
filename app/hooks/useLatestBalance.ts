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
  /** What the wallet knows already, in whole tokens; it stands outside the EVM. */
  balance?: string;
  /** A new value has it read again. */
  refreshKey?: number | string;
};

export type LatestBalance = { displayBalance: string; atomicBalance: bigint };

/** What the selected account has of a token now, by its chain; nothing until that has answered. */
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
  // Of these chains the wallet keeps the balances itself; what came with the token may be old, or missing.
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
    // A form may be taken up again hours later, and "all of it" must not be what there was then.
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

/** By the chain, in the token's smallest unit. */
export async function readLatestBalance(account: string, address: string, chainId: string): Promise<string | null> {
  const { NetworkController } = EngineHolder.context;
  const networkClientId = NetworkController.findNetworkClientIdByChainId(formatChainIdToHex(chainId));
  const { blockTracker, provider } = NetworkController.getNetworkClientById(networkClientId);
  // Reads are remembered until a new block is known.
  await blockTracker.checkForLatestBlock();
  return (await calcLatestSrcBalance(provider, account, address, chainId))?.toString() ?? null;
}

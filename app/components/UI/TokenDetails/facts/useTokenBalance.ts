import { formatChainIdToCaip, getHexEvmChainId, getNativeTokenAddress } from '@nembra/primitives';
import { skipToken, useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { formatUnits } from 'viem';
import { MINUTE } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';
import { selectAssetByKey } from '~/selectors/assets/assetList';
import { selectIsBalanceOld } from '~/selectors/assets/holdingsStatus';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import type { Token } from '../useToken';

export type TokenBalance = {
  /** In whole units. */
  amount?: string;
  /** old: of an earlier read. failed: the network gave none. absent: there is nobody to ask. */
  status: 'loading' | 'fresh' | 'old' | 'failed' | 'absent';
  /** The token has a row in the account's list. */
  isListed: boolean;
  refresh(): Promise<unknown>;
};

/** How much of a token the selected account has now. One that the wallet does not follow is asked for on its chain. */
export function useTokenBalance({ address, assetId, chainId, decimals, isNative, isStaked }: Token): TokenBalance {
  const hexChainId = getHexEvmChainId(chainId);
  const caipChainId = formatChainIdToCaip(chainId);
  const key = {
    address: isNative && hexChainId ? getNativeTokenAddress(hexChainId) : address,
    chainId: hexChainId ?? chainId,
    isStaked,
  };
  const listed = useSelector((state: RootState) => selectAssetByKey(state, key)?.balance);
  const account = useSelector(selectSelectedInternalAccountByScope)(caipChainId);
  const hasNetwork = useSelector((state: RootState) => Boolean(selectNetworkConfigurationByChainId(state, chainId)));
  const isOld = useSelector((state: RootState) =>
    Boolean(account && selectIsBalanceOld(state, account.id, chainId, assetId)),
  );

  const isListed = listed !== undefined;
  const asksChain = !isListed && !isNative && hasNetwork && account && hexChainId && decimals !== undefined;
  const unlisted = useQuery({
    queryKey: ['tokenBalance', hexChainId, address, account?.address, decimals],
    queryFn: asksChain
      ? async () => {
          const { AssetsContractController, NetworkController } = EngineHolder.context;
          const clientId = NetworkController.findNetworkClientIdByChainId(hexChainId);
          return formatUnits(
            await AssetsContractController.getERC20BalanceOf(address, account.address, clientId),
            decimals,
          );
        }
      : skipToken,
    retry: false,
    staleTime: 0,
    refetchInterval: MINUTE / 2,
  });

  const refresh = async () => {
    if (asksChain) return unlisted.refetch();
    const accounts = account && hasNetwork ? [account] : [];
    return EngineHolder.context.AssetsController.getAssets(accounts, { chainIds: [caipChainId], forceUpdate: true });
  };

  if (isListed) return { amount: listed, status: isOld ? 'old' : 'fresh', isListed, refresh };
  if (!asksChain) return { status: 'absent', isListed, refresh };
  const { data: amount, isError, isLoading } = unlisted;
  if (amount === undefined) return { status: isLoading ? 'loading' : 'failed', isListed, refresh };
  return { amount, status: isError ? 'old' : 'fresh', isListed, refresh };
}

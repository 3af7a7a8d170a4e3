/*
 * Finds the selected account's balance of a token in one of two places and tells how current it
 * is. A listed token is read from the store; an unlisted one is asked from its contract every half
 * minute, if it is an EVM token with known decimals on a network in the wallet. The store tells
 * whether a listed balance is old, the query's state whether an asked one is. Refreshing asks the
 * contract again in the second case, and the assets controller otherwise.
 */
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
  /**
   * old: read earlier, and not refreshed since. failed: the network did not answer. absent: there is no network to ask.
   */
  status: 'loading' | 'fresh' | 'old' | 'failed' | 'absent';
  /** The token is in the account's token list. */
  isListed: boolean;
  refresh(): Promise<unknown>;
};

/**
 * The selected account's current balance of a token. For a token that the wallet does not track, the chain is asked.
 */
export function useTokenBalance({ address, assetId, chainId, decimals, isNative, isStaked }: Token): TokenBalance {
  const hexChainId = getHexEvmChainId(chainId);
  const caipChainId = formatChainIdToCaip(chainId);
  // A native EVM token is looked up under its chain's native token address, whatever address the
  // token itself carries. Chains without a hexadecimal id keep the id they came with.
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
  // The checks also narrow the types of account, hexChainId and decimals for the query function.
  // Decimals are compared with undefined so that a token with 0 decimals is still asked for.
  const asksChain = !isListed && !isNative && hasNetwork && account && hexChainId && decimals !== undefined;
  // The key holds what the answer depends on, so the amount of another account or token is not
  // shown after a switch. With skipToken the query doesn't run at all.
  const unlisted = useQuery({
    queryKey: ['tokenBalance', hexChainId, address, account?.address, decimals],
    queryFn: asksChain
      ? async () => {
          const { AssetsContractController, NetworkController } = EngineHolder.context;
          const clientId = NetworkController.findNetworkClientIdByChainId(hexChainId);
          // Converts the contract's smallest units: 1500000 with 6 decimals becomes "1.5".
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
    // Without an account, or with a network that the wallet lacks, the controller is called with
    // an empty list of accounts.
    const accounts = account && hasNetwork ? [account] : [];
    return EngineHolder.context.AssetsController.getAssets(accounts, { chainIds: [caipChainId], forceUpdate: true });
  };

  if (isListed) return { amount: listed, status: isOld ? 'old' : 'fresh', isListed, refresh };
  // Has to follow the check for a listed token, which doesn't ask the chain either. An unlisted
  // native coin also ends here.
  if (!asksChain) return { status: 'absent', isListed, refresh };
  const { data: amount, isError, isLoading } = unlisted;
  // A failed refetch keeps the last data. No data therefore means loading or failed, and data
  // together with an error means an old amount.
  if (amount === undefined) return { status: isLoading ? 'loading' : 'failed', isListed, refresh };
  return { amount, status: isError ? 'old' : 'fresh', isListed, refresh };
}

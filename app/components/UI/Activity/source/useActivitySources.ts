import { ActivityReader, type ActivitySources, TransactionGroupIndex } from '@nembra/activity-formatting';
import { buildEvmCaip19AssetId } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectTransactions } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { isHardwareAccount } from '~/util/address';
import { useAccountHistory } from './useAccountHistory';

// One for all screens: each new record is grouped once.
const localGroups = new TransactionGroupIndex();

const selectAddress = (state: RootState) => selectSelectedAccountGroupEvmInternalAccount(state)?.address;

const selectReader = createSelector(
  [selectAddress, selectEvmNetworkConfigurationsByChainId, selectAssetsInfo],
  (address = '', networks, assetsInfo) =>
    new ActivityReader({
      address,
      isHardwareWalletAccount: address !== '' && isHardwareAccount(address),
      getNativeAssetSymbol: (chainId) => networks[chainId]?.nativeCurrency,
      getTokenMetadata: (chainId, token) => assetsInfo[buildEvmCaip19AssetId(token, chainId)],
    }),
);

/** Everything that the selected account's activity is made of. A further source joins `sources` here. */
export function useActivitySources() {
  const address = useSelector(selectAddress);
  const reader = useSelector(selectReader);
  const transactions = useSelector(selectTransactions);
  const { history, ...service } = useAccountHistory(address);
  const hasOlder = service.isAllowed && history?.cursor !== undefined;
  const sources = useMemo(
    (): ActivitySources => ({ local: localGroups.update(transactions), api: history?.transactions ?? [], hasOlder }),
    [transactions, history, hasOlder],
  );
  return { address, reader, sources, service };
}

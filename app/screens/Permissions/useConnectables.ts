import { type CaipChainId, KnownCaipNamespace } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { NetworkType, useNetworksByCustomNamespace } from '~/components/UI/Networks';
import type { SummaryAccount, SummaryNetwork } from '~/components/UI/PermissionsSummary';
import {
  type AccountGroupWithInternalAccounts,
  selectAccountGroupWithInternalAccounts,
  selectFullAccountGroupNames,
} from '~/selectors/accountTreeController';
import { selectNonEvmNetworkConfigurationsByChainId } from '~/selectors/multichainNetworkController';
import { livesOn, type Selection } from './selection';

export type ConnectableNetwork = SummaryNetwork & { caipChainId: CaipChainId };

/** All that a site can get access to: the accounts, and the networks that sites can use. */
export function useConnectables() {
  const groups = useSelector(selectAccountGroupWithInternalAccounts);
  const names = useSelector(selectFullAccountGroupNames);
  const popular = useNetworksByCustomNamespace({
    networkType: NetworkType.Popular,
    namespace: KnownCaipNamespace.Eip155,
  }).networks;
  const custom = useNetworksByCustomNamespace({
    networkType: NetworkType.Custom,
    namespace: KnownCaipNamespace.Eip155,
  }).networks;
  const nonEvm = useSelector(selectNonEvmNetworkConfigurationsByChainId);

  return useMemo(() => {
    // A site can only use a non-EVM account if its Moxel signs something; otherwise the network would be useless to it.
    const isUsable = (chainId: CaipChainId) =>
      groups.some(({ accounts }) =>
        accounts.some(({ methods, scopes }) => methods.length > 0 && scopes.includes(chainId)),
      );
    const others = Object.values(nonEvm).filter(({ chainId }) => isUsable(chainId));
    const networks: ConnectableNetwork[] = [
      ...popular,
      ...custom,
      ...others.map(({ chainId, name, imageSource }) => ({ caipChainId: chainId, name, imageSource })),
    ];
    const toAccount = (
      { id, accounts, metadata }: AccountGroupWithInternalAccounts,
      chainIds: readonly CaipChainId[],
    ): SummaryAccount => {
      const seen = accounts.find((account) => chainIds.some((chainId) => livesOn(account, chainId))) ?? accounts[0];
      return { id, name: names.get(id) ?? metadata.name, address: seen?.address ?? '' };
    };
    return {
      groups,
      networks,
      /** The selected accounts, each with an address that the site will see. */
      listAccounts: ({ groupIds, chainIds }: Selection) =>
        groups.filter(({ id }) => groupIds.includes(id)).map((group) => toAccount(group, chainIds)),
      listNetworks: (chainIds: readonly string[]) =>
        networks.filter(({ caipChainId }) => chainIds.includes(caipChainId)),
    };
  }, [groups, names, popular, custom, nonEvm]);
}

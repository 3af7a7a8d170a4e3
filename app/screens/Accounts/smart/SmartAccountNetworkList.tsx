import { ListItem, Skeleton } from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import { TransactionStatus } from '@nembra/transaction-controller';
import { useQuery } from '@tanstack/react-query';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectShowTestNetworks } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { isTestNet } from '~/util/networks';
import { SMART_ACCOUNT_NETWORK_LIST_TEST_IDS } from '../testIds';
import { AccountNetworkRow, type AccountNetworkRowProps } from './AccountNetworkRow';
import { getSmartAccountChains } from './canBeSmartAccount';
import { selectAuthorizations } from './useBatchAuthorizationRequests';

/**
 * The networks on which the account can be a smart account. Each is queried separately, so that a slow one does not
 * delay the others.
 */
export function SmartAccountNetworkList({ address }: { address: Hex }) {
  const configurations = useSelector(selectEvmNetworkConfigurationsByChainId);
  const showsTests = useSelector(selectShowTestNetworks);
  const networks = getSmartAccountChains()
    .filter((chainId) => showsTests || !isTestNet(chainId))
    .flatMap((chainId) => configurations[chainId] ?? []);
  return (
    <View testID={SMART_ACCOUNT_NETWORK_LIST_TEST_IDS.NETWORK_FLAT_LIST}>
      {networks.map((network) => (
        <AskedNetworkRow key={network.chainId} address={address} network={network} />
      ))}
    </View>
  );
}

function AskedNetworkRow({ address, network }: Omit<AccountNetworkRowProps, 'support'>) {
  const { chainId } = network;
  // An authorization takes effect even if its transaction fails.
  const settledChanges = useSelector(
    (state: RootState) =>
      selectAuthorizations(state, address).filter(
        (transaction) =>
          transaction.chainId === chainId &&
          (transaction.status === TransactionStatus.confirmed || transaction.status === TransactionStatus.failed),
      ).length,
  );
  const { data, isPending } = useQuery({
    queryKey: ['atomicBatchSupport', address, chainId, settledChanges],
    queryFn: () => EngineHolder.context.TransactionController.isAtomicBatchSupported({ address, chainIds: [chainId] }),
    gcTime: 0,
    networkMode: 'always',
  });
  if (!isPending) return <AccountNetworkRow address={address} network={network} support={data?.[0]} />;
  return (
    <ListItem
      variant="one-line"
      avatar={<Skeleton height={32} width={32} />}
      title={network.name}
      endAccessory={<Skeleton height={24} width={48} />}
    />
  );
}

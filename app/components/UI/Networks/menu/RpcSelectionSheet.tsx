/*
 * Lists a network's endpoints and makes the pressed one the default. The order matters: the
 * controller is updated first, the configuration it returns is activated, and the user is then
 * taken to the wallet view. Failures of the update are caught at the row, those of the activation
 * inside the function.
 */
import { ListItem } from '@nembra/design-system';
import type { Hex, NetworkConfiguration } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { activateNetwork, reportFailedSwitch } from '../changeNetworks';
import { describeEndpoint } from '../details/describeEndpoint';

/** Selects another endpoint as the network's default, and switches to it. */
export function RpcSelectionSheet({ network, onClose }: { network: NetworkConfiguration; onClose: () => void }) {
  const { navigate } = useNavigation<NavigationReference>();

  async function selectRpcEndpoint(networkClientId: string, chainId: Hex): Promise<void> {
    const { NetworkController } = EngineHolder.context;
    const configuration = NetworkController.getNetworkConfigurationByChainId(chainId);
    // The index is looked up in the controller's current configuration, not taken from the
    // rendered list, which may be older. A missing configuration or endpoint gives -1, and nothing
    // is changed.
    const index =
      configuration?.rpcEndpoints.findIndex((endpoint) => endpoint.networkClientId === networkClientId) ?? -1;
    if (!configuration || index < 0) {
      AppLogger.error(new Error(`RPC endpoint with clientId: ${networkClientId} not found for chainId: ${chainId}`));
      return;
    }
    // The update takes a whole configuration, so the other fields are copied and just the default
    // index is replaced.
    const changed = await NetworkController.updateNetwork(chainId, {
      ...configuration,
      defaultRpcEndpointIndex: index,
    });
    activateNetwork(changed).catch(reportFailedSwitch);
    const walletView = { screen: RouteNames.WALLET.TAB_STACK_FLOW, params: { screen: RouteNames.WALLET_VIEW } };
    // With pop, navigation goes back to the home tabs already in the stack instead of adding them
    // again.
    navigate(RouteNames.HOME_TABS, { screen: RouteNames.WALLET.HOME, params: walletView }, { pop: true });
  }

  return (
    <TitledSheet title={strings('networks.choose_rpc')} onClose={onClose}>
      {network.rpcEndpoints.map((endpoint, index) => (
        <ListItem
          key={endpoint.networkClientId}
          {...describeEndpoint(endpoint)}
          isSelected={index === network.defaultRpcEndpointIndex}
          onPress={() => selectRpcEndpoint(endpoint.networkClientId, network.chainId).catch(reportFailedSwitch)}
        />
      ))}
    </TitledSheet>
  );
}

import type { CaipChainId, Hex, NetworkConfiguration } from '@nembra/primitives';
import { toHex } from '@nembra/primitives';
import { showAlert } from '~/actions/alert';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { selectEvmChainId, selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { AppLogger, DevLogger } from '~/util/logger';

/** Selects an EVM network. */
export async function onSetRpcTarget({
  rpcEndpoints,
  defaultRpcEndpointIndex,
}: Pick<NetworkConfiguration, 'rpcEndpoints' | 'defaultRpcEndpointIndex'>): Promise<void> {
  const endpoint = rpcEndpoints[defaultRpcEndpointIndex];
  if (!endpoint) throw new Error('The network has no endpoint');
  await EngineHolder.context.MultichainNetworkController.setActiveNetwork(endpoint.networkClientId);
}

/** Selects a non-EVM network. */
export async function onNonEvmNetworkChange(chainId: CaipChainId): Promise<void> {
  await EngineHolder.context.MultichainNetworkController.setActiveNetwork(chainId);
}

/**
 * Starts a switch to a chain, given by its hex or decimal id. Returns the network's name, or undefined if there is no
 * such network.
 */
export function handleNetworkSwitch(chainId: string): string | undefined {
  const started = startSwitch(chainId);
  started?.switched.catch(reportFailure);
  return started?.name;
}

/**
 * Switches to the chain that a link or a request names, and tells the user when that is done. Throws for a chain that
 * is not configured.
 */
export function switchNetwork({ switchToChainId }: { switchToChainId: unknown }): void {
  if (typeof switchToChainId !== 'number' && typeof switchToChainId !== 'string') {
    DevLogger.log(`Invalid Type: switchToChainId must be a string or number but was ${typeof switchToChainId}`);
    return;
  }
  const chainId = String(switchToChainId);
  const { store } = ReduxService;
  const started = startSwitch(chainId);
  if (started) {
    const msg = `${strings('send.warn_network_change')}${started.name}`;
    const alert = showAlert({ isVisible: true, autodismiss: 5000, content: 'clipboard-alert', data: { msg } });
    started.switched.then(() => store.dispatch(alert)).catch(reportFailure);
  } else if (selectEvmChainId(store.getState()) !== toHexChainId(chainId)) {
    throw new Error(`Unable to find network with chain id ${chainId}`);
  }
}

function startSwitch(chainId: string): { name: string; switched: Promise<void> } | undefined {
  const hexChainId = toHexChainId(chainId);
  if (!hexChainId) return undefined;
  const state = ReduxService.store.getState();
  const configuration = selectEvmNetworkConfigurationsByChainId(state)[hexChainId];
  if (selectEvmChainId(state) === hexChainId || !configuration) return undefined;
  return { name: configuration.name, switched: onSetRpcTarget(configuration) };
}

function reportFailure(error: unknown): void {
  AppLogger.error(error, 'The network could not be switched');
}

// The id comes from links and pages, so it may be any text.
function toHexChainId(chainId: string): Hex | undefined {
  return /^(0x[0-9a-f]+|\d+)$/i.test(chainId) ? toHex(chainId) : undefined;
}

import { EthQuery, type NetworkController, query } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

type NetworkSource = Pick<NetworkController, 'state' | 'getNetworkClientById' | 'getSelectedNetworkClient'>;

const runningController = (): NetworkSource => EngineHolder.context.NetworkController;

export function getGlobalNetworkClientId(
  networkController: Pick<NetworkSource, 'state'> = runningController(),
): string {
  return networkController.state.selectedNetworkClientId;
}

export function getGlobalChainId(networkController = runningController()): Hex {
  const networkClientId = getGlobalNetworkClientId(networkController);
  return networkController.getNetworkClientById(networkClientId).configuration.chainId;
}

/** Sends requests to the selected network, and follows later changes of the selection. */
export function getGlobalEthQuery(networkController = runningController()): EthQuery {
  const client = networkController.getSelectedNetworkClient();
  if (!client) throw new Error('No selected network client');
  return new EthQuery(client.provider);
}

/** Converts a network id to a decimal string. It may be a number, a hex string or a decimal string. */
export function convertNetworkId(value: unknown): string {
  if (typeof value === 'number' && !Number.isNaN(value)) return String(value);
  if (typeof value === 'string' && /^0x[0-9a-f]+$/i.test(value)) return BigInt(value).toString();
  if (typeof value === 'string' && /^\d+$/.test(value)) return value;
  throw new Error(`Cannot parse as a valid network ID: '${String(value)}'`);
}

/** The selected network's `net_version`. Use the chain id for everything else. */
export async function deprecatedGetNetworkId(): Promise<string> {
  const ethQuery = EngineHolder.controllerMessenger.call('NetworkController:getEthQuery');
  if (!ethQuery) throw new Error('Provider has not been initialized');
  return convertNetworkId(await query(ethQuery, 'net_version'));
}

export function toggleUseSafeChainsListValidation(value: boolean): void {
  EngineHolder.context.PreferencesController.setUseSafeChainsListValidation(value);
}

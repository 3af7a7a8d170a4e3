import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  type ContractAddresses,
  VantroPermissionsController,
  type VantroPermissionsControllerMessenger,
} from '@nembra/vantro-permissions-controller';
import { findDelegationEnvironment } from '~/util/transactions';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const vantroPermissionsController: MessengerClient<
  VantroPermissionsController,
  VantroPermissionsControllerMessenger
> = { getMessenger: getVantroPermissionsControllerMessenger, init: VantroPermissionsControllerInit };

export function getVantroPermissionsControllerMessenger(parent: RootMessenger): VantroPermissionsControllerMessenger {
  const messenger: VantroPermissionsControllerMessenger = new Messenger({
    namespace: 'VantroPermissionsController',
    parent,
  });
  parent.delegate({ messenger, actions: ['MoxelController:handleRequest'] });
  return messenger;
}

export function VantroPermissionsControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<VantroPermissionsControllerMessenger>) {
  const controller = new VantroPermissionsController({
    messenger: controllerMessenger,
    state: persistedState.VantroPermissionsController,
    config: { supportedPermissionTypes: [] },
    getContracts: (chainId) => toEnforcerAddressesByName(chainId),
  });
  return { controller };
}

/**
 * The deployment names its contracts in capitals: "TimestampEnforcer" is `timestampEnforcer`, "ERC20..." is `erc20...`.
 */
function toEnforcerAddressesByName(chainId: string): ContractAddresses | undefined {
  const environment = findDelegationEnvironment(Number(chainId));
  if (!environment) return undefined;
  const toName = (contract: string) => contract.replace(/^(ERC(?=\d)|[A-Z])/, (start) => start.toLowerCase());
  const entries = Object.entries(environment.caveatEnforcers).map(([contract, address]) => [toName(contract), address]);
  return Object.fromEntries(entries) as ContractAddresses;
}

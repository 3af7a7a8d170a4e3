/*
 * Ties the perps controller to the rest of the wallet: it types the messenger with the actions and
 * events the controller may use, describes the host object passed to its parts, and finds the
 * selected trading account. The account is looked up anew through the messenger at each call, with
 * `getSelectedAddress` turning failures into undefined and `isSelected` building on that.
 * `reportError` logs failures with the provider and network of the current state.
 */
import type { AccountTreeControllerActions, AccountTreeControllerEvents } from '@nembra/account-tree-controller';
import type { AccountsControllerActions, AccountsControllerEvents } from '@nembra/accounts-controller';
import type { AuthenticatedUserStorageServiceActions } from '@nembra/authenticated-user-storage';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { GeolocationControllerActions } from '@nembra/geolocation-controller';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { NetworkControllerActions } from '@nembra/network-controller';
import { type InternalAccount, isEvmAccountType, isSameAddress } from '@nembra/primitives';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';
import type { TransactionControllerActions, TransactionControllerEvents } from '@nembra/transaction-controller';
import { PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsClientConfig, PerpsPlatformDependencies } from '../types/platform';
import { ensureError } from '../utils/errors';
import type { PerpsController } from './PerpsController';
import type { PerpsControllerState } from './state';

/** The methods available as "PerpsController:<name>" once `init` has been called. */
export const PERPS_ACTIONS = [
  'init',
  'disconnect',
  'toggleTestnet',
  'switchProvider',
  'getCurrentNetwork',
  'getMarkets',
  'getMarketDataWithPrices',
  'getPositions',
  'getOpenOrders',
  'getAccountState',
  'placeOrder',
  'editOrder',
  'cancelOrder',
  'cancelOrders',
  'closePosition',
  'closePositions',
  'flipPosition',
  'updatePositionTPSL',
  'updateMargin',
  'withdraw',
  'depositWithConfirmation',
  'depositWithOrder',
] as const;

/**
 * Derived from `PERPS_ACTIONS`, so a name added there also becomes an action here. This needs the
 * list's `as const`, without which the index would give plain `string`.
 */
export type PerpsControllerActions =
  | ControllerGetStateAction<'PerpsController', PerpsControllerState>
  | ActionsOf<'PerpsController', PerpsController, (typeof PERPS_ACTIONS)[number]>;
export type PerpsControllerEvents = ControllerStateChangeEvent<'PerpsController', PerpsControllerState>;

/**
 * The first union lists actions, the second events; a part that needs another controller has to
 * add its types here.
 */
export type PerpsControllerMessenger = Messenger<
  'PerpsController',
  | PerpsControllerActions
  | AccountsControllerActions
  | AccountTreeControllerActions
  | AuthenticatedUserStorageServiceActions
  | AuthenticationControllerActions
  | GeolocationControllerActions
  | KeyringControllerActions
  | NetworkControllerActions
  | RemoteFeatureFlagControllerActions
  | TransactionControllerActions,
  | PerpsControllerEvents
  | AccountsControllerEvents
  | AccountTreeControllerEvents
  | RemoteFeatureFlagControllerEvents
  | TransactionControllerEvents
>;

/** Shared by the parts of the controller. */
export type PerpsHost = {
  readonly messenger: PerpsControllerMessenger;
  readonly infrastructure: PerpsPlatformDependencies;
  readonly clientConfig: PerpsClientConfig;
  /**
   * `readonly` stops only the replacement of this object, not writes to its fields; changes belong
   * in `update`.
   */
  readonly state: PerpsControllerState;
  update(change: (state: PerpsControllerState) => void): void;
  /** Resolves when the state is on disk; rejects if it cannot be written. */
  flush(): Promise<void>;
};

/** The trading account: the first EVM account of the selected group. */
export function getSelectedEvmAccount({ messenger }: Pick<PerpsHost, 'messenger'>): InternalAccount | undefined {
  const accounts = messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
  // The order of the group decides when it has several EVM accounts; with none, the result is
  // undefined.
  return accounts.find(({ type }) => isEvmAccountType(type));
}

/** Undefined also when the accounts cannot be read. */
export function getSelectedAddress(host: Pick<PerpsHost, 'messenger'>): string | undefined {
  try {
    // A throw becomes undefined, so `Withdrawals.open` can answer with its own error for a missing
    // account.
    return getSelectedEvmAccount(host)?.address;
  } catch {
    return undefined;
  }
}

export const isSelected = (host: Pick<PerpsHost, 'messenger'>, address: string | undefined): boolean => {
  const selected = getSelectedAddress(host);
  // Both sides must be known: two missing addresses do not count as the same account.
  return selected !== undefined && address !== undefined && isSameAddress(selected, address);
};

/** Reports a failure of one of the controller's operations. */
export function reportError(
  { infrastructure, state }: Pick<PerpsHost, 'infrastructure' | 'state'>,
  error: unknown,
  method: string,
  data: Record<string, unknown> = {},
): void {
  // Gives names such as `PerpsController.refreshEligibility`, used for the error and for the log's
  // context.
  const name = `PerpsController.${method}`;
  // Read when the failure is reported, so a switch made during the operation shows the new
  // network.
  const network = state.isTestnet ? 'testnet' : 'mainnet';
  infrastructure.logger.error(ensureError(error, name), {
    tags: { feature: PERPS_CONSTANTS.FeatureName, provider: state.activeProvider, network },
    context: { name, data },
  });
}

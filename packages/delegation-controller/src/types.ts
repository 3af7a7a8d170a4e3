import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { Hex } from '@nembra/primitives';

/** A limit on a delegation. The enforcer contract checks each redemption against the terms. */
export type Caveat = { enforcer: Hex; terms: Hex; args: Hex };

/** Lets the delegate act for the delegator's account, within the caveats. */
export type UnsignedDelegation = {
  delegate: Hex;
  delegator: Hex;
  authority: Hex;
  caveats: Caveat[];
  /** A number; "0x" means 0. */
  salt: Hex;
};
export type Delegation = UnsignedDelegation & { signature: Hex };

export type CaveatEnforcerName =
  | 'ExactExecutionEnforcer'
  | 'ExactExecutionBatchEnforcer'
  | 'SpecificActionERC20TransferBatchEnforcer'
  | 'LimitedCallsEnforcer'
  | 'TimestampEnforcer';

/** The delegation framework's contracts on a chain. */
export type DelegationEnvironment = {
  DelegationManager: Hex;
  caveatEnforcers: Record<CaveatEnforcerName, Hex> & Record<string, Hex>;
};

/** Amounts are hex quantities. */
export type ExecutionRequest = { to: Hex; value: Hex; data?: Hex };

/** Nothing is stored: a signed delegation gives power over the account. */
export type DelegationControllerState = Record<never, never>;

export type SignDelegationRequest = { chainId: Hex; delegation: UnsignedDelegation };

export type DelegationControllerActions =
  | ControllerGetStateAction<'DelegationController', DelegationControllerState>
  | ActionsOf<'DelegationController', { signDelegation(request: SignDelegationRequest): Promise<Hex> }>;
export type DelegationControllerEvents = ControllerStateChangeEvent<'DelegationController', DelegationControllerState>;

export type DelegationControllerMessenger = Messenger<
  'DelegationController',
  DelegationControllerActions | KeyringControllerActions,
  DelegationControllerEvents
>;

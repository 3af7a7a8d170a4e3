/*
 * Declares the state, payloads and messenger contracts through which a controller and two services
 * report accounts. Each service's action type combines its name constant with a table of methods,
 * so that callers reach the service by messenger. The signatures fit together as a chain:
 * `fetchNonces` supplies nonces, `sign` turns an account and a nonce into a signature, and
 * `submitMetrics` takes both back as the proof of a `ProvenAccount`.
 */
import type { AccountsControllerActions, AccountsControllerEvents } from '@nembra/accounts-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  Messenger,
} from '@nembra/controller-host';
import type { KeyringControllerActions, KeyringControllerEvents } from '@nembra/keyring-controller';
import type { InternalAccount } from '@nembra/primitives';
import type { AuthenticationControllerActions } from '@nembra/profile-sync-controller';
import type { TransactionControllerEvents } from '@nembra/transaction-controller';

export const serviceName = 'ProfileMetricsService';
export const proofOfOwnershipServiceName = 'ProofOfOwnershipService';

export type ProfileMetricsControllerState = {
  /** The accounts that were already reported. */
  submittedAccountIds: string[];
};

export type ProvenAccount = {
  address: string;
  scopes: string[];
  /**
   * A signature can be checked only against the nonce it was made for, so the two travel together.
   */
  proof: { nonce: string; signature: string };
};

export type ProfileMetrics = {
  kestlyticsId: string;
  /** The recovery phrase whose profile the accounts belong to; by default the first one. */
  entropySource?: string;
  accounts: ProvenAccount[];
};

export type ProfileMetricsServiceActions = ActionsOf<
  typeof serviceName,
  {
    submitMetrics(metrics: ProfileMetrics, signal?: AbortSignal): Promise<void>;
    /**
     * A lookup in the returned map can give undefined, so a caller has to handle an identifier
     * without a nonce.
     */
    fetchNonces(identifiers: string[], entropySource?: string, signal?: AbortSignal): Promise<Map<string, string>>;
  }
>;
export type ProfileMetricsServiceMessenger = Messenger<
  typeof serviceName,
  ProfileMetricsServiceActions | AuthenticationControllerActions
>;

export type ProofOfOwnershipServiceActions = ActionsOf<
  typeof proofOfOwnershipServiceName,
  {
    sign(account: InternalAccount, nonce: string): Promise<string>;
  }
>;
export type ProofOfOwnershipServiceMessenger = Messenger<
  typeof proofOfOwnershipServiceName,
  ProofOfOwnershipServiceActions | KeyringControllerActions
>;

export type ProfileMetricsControllerActions = ControllerGetStateAction<
  'ProfileMetricsController',
  ProfileMetricsControllerState
>;
export type ProfileMetricsControllerEvents = ControllerStateChangeEvent<
  'ProfileMetricsController',
  ProfileMetricsControllerState
>;
/**
 * From the keyring and transaction controllers, this messenger admits events but no actions: the
 * controller can react to them, not call them.
 */
export type ProfileMetricsControllerMessenger = Messenger<
  'ProfileMetricsController',
  | ProfileMetricsControllerActions
  | AccountsControllerActions
  | ProfileMetricsServiceActions
  | ProofOfOwnershipServiceActions,
  ProfileMetricsControllerEvents | AccountsControllerEvents | KeyringControllerEvents | TransactionControllerEvents
>;

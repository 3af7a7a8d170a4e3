/*
 * Defines the statuses, the contract that a connectivity adapter fulfils, and the messenger types
 * through which the state is read and observed.
 */
import type { ControllerGetStateAction, ControllerStateChangeEvent, Messenger } from '@nembra/controller-host';

/**
 * Exists at run time too; the union type below is derived from its values, so an entry added here
 * extends both.
 */
export const CONNECTIVITY_STATUSES = { Online: 'online', Offline: 'offline' } as const;
export type ConnectivityStatus = (typeof CONNECTIVITY_STATUSES)[keyof typeof CONNECTIVITY_STATUSES];

export type ConnectivityControllerState = { connectivityStatus: ConnectivityStatus };

/** Detects whether the phone has a network connection. */
export type ConnectivityAdapter = {
  /**
   * May resolve after a change was reported; the controller then ignores this result.
   */
  getStatus(): Promise<ConnectivityStatus>;
  /**
   * Returns nothing to unsubscribe with, so reports end only through `destroy`.
   */
  onConnectivityChange(callback: (status: ConnectivityStatus) => void): void;
  /** Stops reporting changes. */
  destroy(): void;
};

export type ConnectivityControllerActions = ControllerGetStateAction<
  'ConnectivityController',
  ConnectivityControllerState
>;
export type ConnectivityControllerEvents = ControllerStateChangeEvent<
  'ConnectivityController',
  ConnectivityControllerState
>;

export type ConnectivityControllerMessenger = Messenger<
  'ConnectivityController',
  ConnectivityControllerActions,
  ConnectivityControllerEvents
>;

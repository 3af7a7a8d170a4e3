import type { AccountTreeControllerActions, AccountTreeControllerEvents } from '@nembra/account-tree-controller';
import type { Candle } from '@nembra/api-platform-client';
import type { BalancePush } from '@nembra/assets-controller';
import type { ActionsOf, EventsOf, Messenger, TraceRequest } from '@nembra/controller-host';
import type { KeyringControllerEvents } from '@nembra/keyring-controller';
import type { CaipChainId, Hex } from '@nembra/primitives';
import type { AuthenticationControllerActions, AuthenticationControllerEvents } from '@nembra/profile-sync-controller';
import type {
  RemoteFeatureFlagControllerActions,
  RemoteFeatureFlagControllerEvents,
} from '@nembra/remote-feature-flag-controller';

export type TraceFunction = (request: TraceRequest, work: () => unknown) => unknown;

export type ConnectionState = 'disconnected' | 'connecting' | 'connected';
export type ConnectionInfo = {
  state: ConnectionState;
  /** The number of successful connections since the app started. */
  connections: number;
};

export type ChannelNotification = { channel: string; data: unknown };
export type ChannelCallback = (notification: ChannelNotification) => void;
export type ChannelSubscription = {
  subscriptionId: string;
  channels: readonly string[];
  unsubscribe(): void;
};

export type BackendWebSocketServiceMethods = {
  /** Connects as soon as it is allowed, and stays connected until `disconnect`. */
  connect(): Promise<void>;
  disconnect(): Promise<void>;
  /** Replaces a connection that seems dead. */
  forceReconnection(): Promise<void>;
  /** Subscribes to channels. The subscription survives reconnections, and waits while there is no connection. */
  subscribe(wanted: { channels: readonly string[]; callback: ChannelCallback }): ChannelSubscription;
  getConnectionInfo(): ConnectionInfo;
  channelHasSubscription(channel: string): boolean;
  getSubscriptionsByChannel(channel: string): ChannelSubscription[];
  findSubscriptionsByChannelPrefix(prefix: string): ChannelSubscription[];
  /** Adds a listener for a channel to which another caller has subscribed. */
  addChannelCallback(listener: { channelName: string; callback: ChannelCallback }): void;
  /** Removes a listener. Returns false if there was none. */
  removeChannelCallback(channelName: string): boolean;
};

export type BackendWebSocketServiceActions = ActionsOf<'BackendWebSocketService', BackendWebSocketServiceMethods>;
export type BackendWebSocketServiceEvents = EventsOf<
  'BackendWebSocketService',
  { connectionStateChanged: [info: ConnectionInfo] }
>;
export type BackendWebSocketServiceMessenger = Messenger<
  'BackendWebSocketService',
  BackendWebSocketServiceActions | AuthenticationControllerActions,
  BackendWebSocketServiceEvents | AuthenticationControllerEvents | KeyringControllerEvents
>;

/** A transaction of one of the user's accounts has changed. */
export type TransactionPush = { chain: CaipChainId; hash?: Hex };
/** Whether payments are pushed at present. After "up", read the balances again: some payments can have been missed. */
export type ActivityStatus = { status: 'up' | 'down' };

export type AccountActivityServiceEvents = EventsOf<
  'AccountActivityService',
  {
    balanceUpdated: [push: BalancePush];
    transactionUpdated: [push: TransactionPush];
    statusChanged: [status: ActivityStatus];
  }
>;
export type AccountActivityServiceMessenger = Messenger<
  'AccountActivityService',
  AccountTreeControllerActions | BackendWebSocketServiceActions | RemoteFeatureFlagControllerActions,
  | AccountActivityServiceEvents
  | AccountTreeControllerEvents
  | BackendWebSocketServiceEvents
  | RemoteFeatureFlagControllerEvents
>;

export type CandleSeries = { assetId: string; interval: string; currency: string };

export type OHLCVServiceActions = ActionsOf<
  'OHLCVService',
  { subscribe(series: CandleSeries, callback: (candle: Candle) => void): () => void }
>;
export type OHLCVServiceMessenger = Messenger<
  'OHLCVService',
  OHLCVServiceActions | BackendWebSocketServiceActions,
  BackendWebSocketServiceEvents
>;

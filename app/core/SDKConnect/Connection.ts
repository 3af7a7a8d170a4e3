/*
 * Ties one relay channel to the wallet session that serves it. Relay events go to handlers that
 * are given this object, and requests enter through `receive`, which has the batch manager split
 * them before they go on to `session`. That field starts undefined and is only cleared here, so it
 * must be set from outside. A channel ends in one of three ways: `removeConnection` revokes access
 * and then disconnects, `disconnect` ends the channel alone, and `close` stops the session but
 * leaves the approval in place.
 */
import type { BackgroundBridge } from '~/core/BackgroundBridge';
import type { Relay, SessionBridge } from '~/core/RelaySessions';
import { removeOriginProvenance } from '~/core/RemoteConnections';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { OriginatorInfo } from '~/reducers/sdk';
import { AppLogger, DevLogger } from '~/util/logger';
import { BatchRPCManager } from './BatchRPCManager';
import { MessageType } from './constants';
import { getSelectedChainId } from './getSelectedChainId';
import {
  handleClientsConnected,
  handleClientsDisconnected,
  handleClientsReady,
  handleClientsWaiting,
  handleReceivedMessage,
} from './handlers';
import { RelaySession } from './RelaySession';
import type { SDKConnect } from './SDKConnect';

/**
 * `relay` and `otherPublicKey` go straight to the relay session and are not kept on the
 * connection.
 */
export type ConnectionOptions = {
  id: string;
  /** How the channel was opened: one of `BuildConstants.DEEPLINKS`. */
  origin: string;
  otherPublicKey: string;
  trigger: string;
  initialConnection: boolean;
  lastAuthorized?: number;
  originatorInfo?: OriginatorInfo;
  navigation?: NavigationReference;
  relay: Relay;
  socketConnect: SDKConnect;
};

/** An open channel of the first protocol version. */
export class Connection {
  readonly channelId: string;
  readonly origin: string;
  readonly trigger: string;
  readonly remote: RelaySession;
  readonly navigation: NavigationReference | undefined;
  readonly batchRPCManager: BatchRPCManager;
  session: SessionBridge | undefined;
  originatorInfo: OriginatorInfo | undefined;
  isReady = false;
  isResumed = false;
  initialConnection: boolean;
  receivedDisconnect = false;
  receivedClientsReady = false;
  authorizedSent = false;
  lastAuthorized: number;
  approvalPromise: Promise<unknown> | undefined;
  otps: number[] | undefined;
  /** Call this to accept messages from now on. */
  markReady = () => {};
  readonly #socketConnect: SDKConnect;

  constructor(options: ConnectionOptions) {
    const { id, origin, trigger, initialConnection, originatorInfo, navigation, socketConnect } = options;
    this.channelId = id;
    this.origin = origin;
    this.trigger = trigger;
    this.initialConnection = initialConnection;
    this.originatorInfo = originatorInfo;
    this.navigation = navigation;
    // Zero means that no authorization is known; `removeConnection` goes back to it.
    this.lastAuthorized = options.lastAuthorized ?? 0;
    this.#socketConnect = socketConnect;
    // The chain is passed as a function, so it is read when a later step is built: a
    // connect-and-sign request uses the chain selected after the accounts were granted.
    this.batchRPCManager = new BatchRPCManager(id, () => getSelectedChainId(id));
    const disapprove = (channelId: string) => this.disapprove(channelId);
    const receive = handleReceivedMessage(this);
    this.remote = new RelaySession({
      relay: options.relay,
      otherPublicKey: options.otherPublicKey,
      ready: new Promise((resolve) => {
        // A promise runs its executor at once, so `markReady` is the real resolver before the
        // constructor returns. Calling it a second time has no effect.
        this.markReady = resolve;
      }),
      events: {
        clientsConnected: handleClientsConnected(this),
        clientsDisconnected: handleClientsDisconnected(this, disapprove),
        clientsReady: handleClientsReady({
          connection: this,
          disapprove,
          updateOriginatorInfos: (infos) => socketConnect.updateOriginatorInfos(infos),
          approveHost: (approval) => socketConnect.approveHost(approval),
        }),
        clientsWaiting: handleClientsWaiting(this),
        message: (message, info) => receive(message, info),
        terminated: () => socketConnect.removeInBackground(id),
      },
    });
  }

  get backgroundBridge(): BackgroundBridge | undefined {
    return this.session?.bridge;
  }

  async connect({ withKeyExchange, authorized }: { withKeyExchange: boolean; authorized: boolean }): Promise<void> {
    const { channelId } = this;
    DevLogger.log(`Connection::connect() id=${channelId} withKeyExchange=${withKeyExchange} authorized=${authorized}`);
    await this.remote.connectToChannel({ channelId, authorized, withKeyExchange });
    // Reached only if the channel was joined. When `connectToChannel` rejects, the flag keeps its
    // value and the caller gets the error.
    this.receivedDisconnect = false;
  }

  pause(): void {
    this.remote.pause();
    this.isResumed = false;
  }

  resume(): void {
    DevLogger.log(`Connection::resume() id=${this.channelId}`);
    this.remote.resume();
    this.isResumed = true;
    this.setLoading(false);
  }

  /**
   * Ends the channel. It has ended here when this resolves; `told` resolves later with whether the app could be
   * notified.
   */
  async disconnect({ context }: { context: string }): Promise<{ told: Promise<boolean> }> {
    DevLogger.log(`Connection::disconnect() context=${context} id=${this.channelId}`);
    // These two steps come before the relay is asked, so they hold even if its disconnect fails.
    this.receivedClientsReady = false;
    removeOriginProvenance(this.channelId);
    return this.remote.disconnect();
  }

  /** Revokes the app's access. This takes effect at once, even if the app cannot be notified. */
  removeConnection({ context }: { context: string }): Promise<{ told: Promise<boolean> }> {
    // Everything up to the relay's part runs synchronously, so the session has ended and the
    // approval is withdrawn before the caller gets the promise. Resetting `authorizedSent` lets
    // `sendAuthorized` send again without `force`.
    this.session?.end();
    this.session = undefined;
    this.isReady = false;
    this.lastAuthorized = 0;
    this.authorizedSent = false;
    this.approvalPromise = undefined;
    this.disapprove(this.channelId);
    this.setLoading(false);
    return this.disconnect({ context });
  }

  /** Stops the session and keeps the channel, for another Engine or a restart. */
  close(): void {
    // Unlike `removeConnection`, this leaves `lastAuthorized` and the approval as they are and
    // does not remove the origin's provenance.
    this.session?.end();
    this.session = undefined;
    this.remote.close();
  }

  setLoading(loading: boolean): void {
    void this.#socketConnect.updateSDKLoadingState({ channelId: this.channelId, loading });
  }

  disapprove(channelId: string): void {
    this.#socketConnect.disapproveChannel(channelId);
  }

  sendAuthorized(force?: boolean): void {
    if (this.authorizedSent && force !== true) return;
    this.remote
      .sendMessage({ type: MessageType.AUTHORIZED })
      .then(() => {
        // Set after the message went out, not before, so that a later call tries again if sending
        // failed.
        this.authorizedSent = true;
      })
      .catch((error) => AppLogger.log(error, "sendAuthorized() failed to send 'authorized'"));
  }

  /** Passes a request to the bridge, in steps if it contains several. */
  receive({ name, data }: { name: string; data: Record<string, unknown> }, info: { expiresAt?: number } = {}): void {
    // Throws for a malformed batch before the session sees anything. For a batch with id 5,
    // `first` gets an id made of the channel id, a UUID and `#0`; an ordinary request comes back
    // unchanged.
    const first = this.batchRPCManager.start(data as { method: string }, info);
    // `partOf` keeps the app's own id, 5 in that example, beside the step's new one. The expiry
    // goes to the session here and is also stored with the batch, which hands it out again with
    // each later step.
    this.session?.pass({ name, data: first }, { ...info, partOf: data.id });
  }
}

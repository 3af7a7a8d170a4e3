import {
  type KeyManager,
  type SessionRequest,
  type SessionStore,
  WalletClient,
  type WebSocketTransport,
} from '@nembra/mobile-wallet-protocol';
import type { Json } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { SessionBridge } from '~/core/RelaySessions';
import {
  checkRemoteSubject,
  RemoteTransport,
  type RequestJournal,
  waitForKeychainUnlocked,
} from '~/core/RemoteConnections';
import type { ConnectionRecord } from './ConnectionStore';
import type { HostApplicationAdapter } from './HostApplicationAdapter';

export type ConnectionLine = { transport: WebSocketTransport; sessionstore: SessionStore; requests: RequestJournal };

/** An open connection: an encrypted session, and the provider bridge that serves it. */
export class Connection {
  readonly id: string;
  readonly info: ConnectionRecord;
  readonly #client: WalletClient;
  readonly #line: ConnectionLine;
  readonly #hostapp: HostApplicationAdapter;
  #session: SessionBridge | undefined;

  private constructor(
    record: ConnectionRecord,
    { client, line, hostapp }: { client: WalletClient; line: ConnectionLine; hostapp: HostApplicationAdapter },
  ) {
    this.id = record.id;
    this.info = record;
    this.#client = client;
    this.#line = line;
    this.#hostapp = hostapp;
  }

  static async create(
    record: ConnectionRecord,
    keymanager: KeyManager,
    relayUrl: string,
    hostapp: HostApplicationAdapter,
  ): Promise<Connection> {
    checkRemoteSubject({ transport: RemoteTransport.QXConnect, subject: record.id });
    const line = await hostapp.openLine(relayUrl);
    const client = new WalletClient({
      ...line,
      keymanager,
      admit: () =>
        waitForKeychainUnlocked({
          keyringController: EngineHolder.context.KeyringController,
          context: 'SDKConnectV2::onMessage',
        }),
    });
    return new Connection(record, { client, line, hostapp });
  }

  /** Answers the other side's connection request. If that needs a code, the user sees one to type there. */
  async connect(sessionRequest: SessionRequest): Promise<void> {
    const showCode = (otp: string, deadline: number) => this.#hostapp.showOtp(this, { otp, deadline });
    this.#client.on('display_otp', showCode);
    try {
      await this.#client.connect({ sessionRequest });
    } finally {
      this.#client.off('display_otp', showCode);
      this.#hostapp.hideOtp(this);
    }
  }

  /** Resumes the stored session. Resolves with false if there is none any more. */
  resume(): Promise<boolean> {
    return this.#client.resume(this.id);
  }

  /**
   * Lets the other side use the provider. `onEnd` is called when it leaves, or when it was refused and has no
   * permission.
   */
  serve(onEnd: () => void): void {
    const { dapp, sdk, analytics } = this.info.metadata;
    this.#client.on('disconnected', onEnd);
    this.#session = new SessionBridge({
      client: this.#client,
      requests: this.#line.requests,
      transport: RemoteTransport.QXConnect,
      subject: this.id,
      claim: dapp,
      platform: sdk.platform,
      remoteSessionId: analytics?.remote_session_id ?? this.id,
      onRefused: onEnd,
    });
    this.#client.on('message', this.#session.take);
    this.#client.on('presence', this.#session.notePresence);
  }

  sendResponse(message: Json): Promise<void> {
    return this.#client.sendMessage(message);
  }

  /** Stops the bridge, and keeps the session so that it can be resumed. */
  close(): void {
    this.#session?.end();
    this.#session = undefined;
    this.#client.close();
  }

  /** Ends the connection here at once, then notifies the other side if possible; `told` resolves when that is done. */
  async disconnect(): Promise<{ told: Promise<boolean> }> {
    this.#session?.end();
    this.#session = undefined;
    const farewell = await this.#client.disconnect();
    await this.#line.sessionstore.delete(this.id);
    await this.#line.requests.endSession(this.id);
    return farewell;
  }
}

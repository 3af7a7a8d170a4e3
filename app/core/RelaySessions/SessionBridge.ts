import type { WalletClient } from '@nembra/mobile-wallet-protocol';
import type { ProviderMessage } from '@nembra/page-provider';
import { errorCodes, isObject, type Json } from '@nembra/primitives';
import type { BackgroundBridge } from '~/core/BackgroundBridge';
import { EngineHolder } from '~/core/Engine/holder';
import { createRemoteBridge, type RemoteBridgeOptions } from '~/core/RemoteConnections';
import { AppLogger } from '~/util/logger';

export type SessionBridgeOptions = Omit<RemoteBridgeOptions, 'sendMessage' | 'wcRequestActions'> & {
  client: Pick<WalletClient, 'sendMessage'>;
  /** The user has refused the app while it had no permission: there is nothing to stay connected for. */
  onRefused(): void;
  /** Sees each answer of the bridge before the app does; without a return the app does not see it. */
  passAnswer?(data: Record<string, unknown>): Record<string, unknown> | undefined;
};

const LONGEST_MESSAGE = 1_000_000;
/** The longest that a timer can wait. */
const LONGEST_WAIT_MS = 2 ** 31 - 1;

/** Leads the requests of an encrypted session to a provider bridge, and its answers back. */
export class SessionBridge {
  readonly bridge: BackgroundBridge;
  readonly #options: SessionBridgeOptions;
  readonly #expiries = new Map<unknown, ReturnType<typeof setTimeout>>();
  #isPresent = true;

  constructor(options: SessionBridgeOptions) {
    const { subject, transport, claim, platform, remoteSessionId } = options;
    this.#options = options;
    this.bridge = createRemoteBridge({
      transport,
      subject,
      claim,
      platform,
      remoteSessionId,
      sendMessage: (message) => this.#send(message),
    });
  }

  end(): void {
    for (const timer of this.#expiries.values()) clearTimeout(timer);
    this.#expiries.clear();
    this.bridge.onDisconnect();
  }

  /** To hear of whether the app listens. */
  readonly notePresence = (isPresent: boolean): void => {
    this.#isPresent = isPresent;
  };

  /** To hear the session's messages. */
  readonly take = (message: Json, { expiresAt }: { expiresAt?: number } = {}): void => {
    if (!isObject(message) || typeof message.name !== 'string' || !isObject(message.data)) return;
    if (JSON.stringify(message.data).length > LONGEST_MESSAGE) return;
    const { name, data } = message as { name: string; data: Record<string, unknown> };
    this.bridge.onMessage({ name, data });
    const { id } = data;
    if (expiresAt === undefined || id === undefined) return;
    const waitMs = Math.min(Math.max(expiresAt - Date.now(), 0), LONGEST_WAIT_MS);
    clearTimeout(this.#expiries.get(id));
    this.#expiries.set(
      id,
      setTimeout(() => this.bridge.withdrawRequest(id), waitMs),
    );
  };

  async #send({ name, data: answer }: ProviderMessage): Promise<void> {
    const { client, subject, onRefused, passAnswer } = this.#options;
    const data = passAnswer ? passAnswer(answer as Record<string, unknown>) : answer;
    if (!data) return;
    const { id, error } = data as { id?: unknown; error?: { code?: unknown } };
    clearTimeout(this.#expiries.get(id));
    this.#expiries.delete(id);
    // An app that is away learns the state when it comes back; only answers wait for it.
    if (id === undefined && !this.#isPresent) return;
    const isRefused =
      error?.code === errorCodes.provider.userRejectedRequest &&
      !EngineHolder.context.PermissionController.hasPermissions(subject);
    try {
      await client.sendMessage({ name, data } as unknown as Json);
    } catch (error) {
      AppLogger.log('An answer waits until the relay can be reached', error);
    } finally {
      if (isRefused) onRefused();
    }
  }
}

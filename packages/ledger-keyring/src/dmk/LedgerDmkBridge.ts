/*
 * Carries out the keyring's requests on a Ledger through sessions of the device-management kit. A
 * caller opens a session, selects it with `useSession`, and can then send requests. Requests to
 * the Ethereum app run through `#act`, which turns the kit's stream of states into one promise;
 * commands about apps run through `#command`. Both pass through `#interruptible`, which registers
 * them in `#waiting` so that `interrupt` can end them early. The session monitor reports
 * connection changes, which are passed on to the listeners.
 */
import type { DeviceManagementKit, DiscoveredDevice, TransportFactory } from '@ledgerhq/device-management-kit';
import type { SignerEth } from '@ledgerhq/device-signer-kit-ethereum';
import { getDmkErrorFromTag } from '@nembra/hardware-wallet-sdk';
import { hexToBytes } from '@noble/hashes/utils';
import { interrupted, isDeviceExchangeError, translateDmkError } from '../errors';
import type { LedgerBridge, LedgerPublicKey, LedgerSignature } from '../types';
import { LedgerDmkTransportMiddleware } from './LedgerDmkTransportMiddleware';
import { SessionMonitor } from './SessionMonitor';

export type LedgerDmkBridgeOptions = {
  /** The connection for the kit, such as Bluetooth. */
  transportFactory: TransportFactory;
};

type Subscription = { unsubscribe(): void };
type Observable<Value> = {
  subscribe(observer: { next(value: Value): void; error(error: unknown): void; complete(): void }): Subscription;
};
type DeviceAction<Output> = {
  observable: Observable<{ status: string; output?: Output; error?: unknown }>;
  cancel(): void;
};
type SignatureOutput = { v: number; r: string; s: string };
/**
 * A failed command is reported through `status` and `error` in a normal answer, so `#command` has
 * to check it and throw.
 */
type CommandAnswer<Data> = { status: string; data?: Data; error?: unknown };

/** The kit's status values for a finished action and a failed command. */
const COMPLETED = 'completed';
const FAILED = 'error';
const SUCCESS = 'SUCCESS';

/**
 * Connects to the device through Ledger's device-management kit. The kit is a megabyte large, so only `create` loads
 * it.
 */
export class LedgerDmkBridge implements LedgerBridge {
  static async create({ transportFactory }: LedgerDmkBridgeOptions): Promise<LedgerDmkBridge> {
    // The kit's imports at the top are of types only and vanish at run time. Importing a value
    // there would load the kit together with this module.
    const { DeviceManagementKitBuilder } = await import('@ledgerhq/device-management-kit');
    // Loaded ahead of time: otherwise loading would use up the time limit of the first request.
    await import('@ledgerhq/device-signer-kit-ethereum');
    return new LedgerDmkBridge(new DeviceManagementKitBuilder().addTransport(transportFactory).build());
  }

  readonly #kit: DeviceManagementKit;
  readonly #middleware: LedgerDmkTransportMiddleware;
  readonly #listeners = new Set<(state: { connected: boolean }) => void>();
  /**
   * Holds one function for each unfinished request, which cancels the request and rejects its
   * promise.
   */
  readonly #waiting = new Set<(error: Error) => void>();
  #isConnected = false;
  #monitor: SessionMonitor | undefined;

  constructor(kit: DeviceManagementKit) {
    this.#kit = kit;
    this.#middleware = new LedgerDmkTransportMiddleware(kit);
  }

  get isConnected(): boolean {
    return this.#isConnected;
  }

  /** The devices in reach, updated whenever they change. */
  listenToAvailableDevices(): Observable<DiscoveredDevice[]> {
    return this.#kit.listenToAvailableDevices({});
  }

  /** Returns the id of the new session. */
  openSession(device: DiscoveredDevice): Promise<string> {
    // Opening does not select the session; requests go to it only after `useSession`.
    return this.#kit.connect({ device, sessionRefresherOptions: { isRefresherDisabled: true } });
  }

  async closeSession(sessionId: string): Promise<void> {
    await this.#kit.disconnect({ sessionId });
  }

  /** Sends all later requests to this session's device. */
  useSession(sessionId: string): void {
    // The old monitor must be stopped before its reference is replaced, as nothing here could stop
    // it afterwards.
    this.#monitor?.stop();
    this.#middleware.setSessionId(sessionId);
    const onChange = (connected: boolean) => this.#tell(connected);
    this.#monitor = new SessionMonitor({ kit: this.#kit, sessionId, onChange });
  }

  onSessionState(listener: (state: { connected: boolean }) => void): () => void {
    // The listener hears of later changes only. Its current state has to be read from
    // `isConnected`.
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  getPublicKey: LedgerBridge['getPublicKey'] = async ({ hdPath }) => {
    // The chain code is requested because the keyring derives further addresses from it.
    // `checkOnDevice` is off, so the user does not have to confirm each listed address, and
    // `skipOpenApp` keeps the kit from opening the Ethereum app by itself.
    const options = { checkOnDevice: false, returnChainCode: true, skipOpenApp: true };
    const { publicKey, address, chainCode } = await this.#act<LedgerPublicKey>((signer) =>
      signer.getAddress(toKitPath(hdPath), options),
    );
    return { publicKey, address, chainCode };
  };

  deviceSignTransaction: LedgerBridge['deviceSignTransaction'] = async ({ hdPath, tx }) => {
    const { v, ...rest } = await this.#sign((signer) =>
      signer.signTransaction(toKitPath(hdPath), hexToBytes(tx), { skipOpenApp: true }),
    );
    // Written in hex without a prefix, so 27 becomes `1b`.
    return { v: v.toString(16), ...rest };
  };

  deviceSignMessage: LedgerBridge['deviceSignMessage'] = ({ hdPath, message }) =>
    this.#sign((signer) => signer.signMessage(toKitPath(hdPath), hexToBytes(message), { skipOpenApp: true }));

  deviceSignTypedData: LedgerBridge['deviceSignTypedData'] = ({ hdPath, message }) =>
    this.#sign((signer) => signer.signTypedData(toKitPath(hdPath), message, { skipOpenApp: true }));

  deviceSignDelegationAuthorization: LedgerBridge['deviceSignDelegationAuthorization'] = async (request) => {
    const { hdPath, chainId, contractAddress, nonce } = request;
    const { v, ...rest } = await this.#sign((signer) =>
      signer.signDelegationAuthorization(toKitPath(hdPath), chainId, `0x${contractAddress}`, nonce),
    );
    return { v: v.toString(16), ...rest };
  };

  getAppNameAndVersion = async () => {
    const { GetAppAndVersionCommand } = await import('@ledgerhq/device-management-kit');
    const command = new GetAppAndVersionCommand();
    const { name, version } = await this.#command((sessionId) => this.#kit.sendCommand({ sessionId, command }));
    return { appName: name, version };
  };

  openEthApp = async () => {
    const { OpenAppCommand } = await import('@ledgerhq/device-management-kit');
    const command = new OpenAppCommand({ appName: 'Ethereum' });
    await this.#command((sessionId) => this.#kit.sendCommand({ sessionId, command }));
  };

  closeApps = async () => {
    const { CloseAppCommand } = await import('@ledgerhq/device-management-kit');
    const command = new CloseAppCommand();
    await this.#command((sessionId) => this.#kit.sendCommand({ sessionId, command }));
  };

  interrupt(): void {
    // With no request waiting, the session is left as it is. Otherwise it is given up as a whole,
    // and `useSession` is needed before the next request.
    if (this.#waiting.size === 0) return;
    // Otherwise the device would go on showing a request that was given up.
    void this.destroy().catch(() => undefined);
    for (const fail of this.#waiting) fail(interrupted());
  }

  /** Disconnects from the device. Another session can be used afterwards. */
  async destroy(): Promise<void> {
    this.#monitor?.stop();
    this.#monitor = undefined;
    this.#isConnected = false;
    // Copied and cleared before disconnecting starts, so these listeners are told once and must
    // register again for a later session.
    const listeners = [...this.#listeners];
    this.#listeners.clear();
    // Disconnecting can take long, and the next session may have its own listeners by then.
    const letGo = this.#middleware.dispose();
    for (const listener of listeners) listener({ connected: false });
    await letGo;
  }

  #tell(connected: boolean): void {
    this.#isConnected = connected;
    // Goes through a copy, so a listener that adds or removes others while it runs does not affect
    // this round.
    for (const listener of [...this.#listeners]) listener({ connected });
  }

  async #sign(start: (signer: SignerEth) => DeviceAction<SignatureOutput>): Promise<LedgerSignature & { v: number }> {
    const { v, r, s } = await this.#act(start);
    // The keyring joins `r` and `s` without padding them, so both must have their full length
    // here.
    return { v, r: toDigits(r), s: toDigits(s) };
  }

  async #act<Output>(start: (signer: SignerEth) => DeviceAction<Output>): Promise<Output> {
    return this.#interruptible(async (onEnd) => {
      // The signer is fetched inside the interruptible work, so a request can also be given up
      // while it still waits for the signer.
      const { observable, cancel } = start(await this.#middleware.getEthSigner());
      onEnd(cancel);
      return new Promise<Output>((resolve, reject) => {
        observable.subscribe({
          // States other than completed and failed only report progress and are passed over. Once
          // the promise is settled, the later `complete` has no effect; if the stream ends before
          // that, it rejects, so the caller does not wait forever.
          next: ({ status, output, error }) => {
            if (status === COMPLETED) resolve(output as Output);
            else if (status === FAILED) reject(translateDmkError(error));
          },
          error: (error) => reject(translateDmkError(error)),
          complete: () => reject(new Error('Ledger device action ended without completion.')),
        });
      });
    });
  }

  async #command<Data>(send: (sessionId: string) => Promise<CommandAnswer<Data>>): Promise<Data> {
    const answer = await this.#interruptible(() => send(this.#middleware.getSessionId()));
    if (answer.status === SUCCESS) return answer.data as Data;
    const { error } = answer;
    const { originalError } = (error ?? {}) as { originalError?: unknown };
    // Errors known from the kit or the device exchange are translated. Others are thrown as they
    // are, or replaced by a general error if they are not an `Error`.
    if (getDmkErrorFromTag(error) || isDeviceExchangeError(error) || originalError) throw translateDmkError(error);
    throw error instanceof Error ? error : new Error('Ledger command failed.');
  }

  /**
   * Runs the work against a promise that `interrupt` can reject. The work hands over its cancel
   * function through `onEnd` as soon as it has one. Commands hand over none, so interrupting one
   * rejects the caller's promise without cancelling the command itself.
   */
  async #interruptible<Output>(work: (onEnd: (cancel: () => void) => void) => Promise<Output>): Promise<Output> {
    let fail = (_error: Error) => {};
    let cancel = () => {};
    const ended = new Promise<never>((_resolve, reject) => {
      fail = (error) => {
        cancel();
        reject(error);
      };
    });
    // Keeps a rejection of `ended` from being reported as unhandled; the race below still passes
    // it to the caller.
    ended.catch(() => undefined);
    this.#waiting.add(fail);
    try {
      return await Promise.race([
        work((given) => {
          cancel = given;
        }),
        ended,
      ]);
    } finally {
      // Runs after success and failure alike. A finished request left in the set would make a
      // later `interrupt` end a session that has nothing waiting.
      this.#waiting.delete(fail);
    }
  }
}

/**
 * The kit gets paths without the leading `m/`: `m/44'/60'/0'` becomes `44'/60'/0'`.
 */
function toKitPath(path: string): string {
  return path.replace(/^m\//, '');
}

/**
 * Leading zeros can be absent from a number in hex. A value of 62 digits gets two zeros in front,
 * which keeps it at 32 bytes.
 */
function toDigits(hex: string): string {
  return hex.replace(/^0x/, '').padStart(64, '0');
}

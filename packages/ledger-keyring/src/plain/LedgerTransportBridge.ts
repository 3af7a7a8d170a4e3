/*
 * Runs the keyring's requests against the transport that was set last, and lets all of them be
 * given up at once. Every request goes through `#ask`, which queues it behind the others and keeps
 * its reject function in `#waiting` until it settles. `interrupt` detaches and closes the
 * transport, then calls these functions, so the running request and the queued ones fail together.
 * A transport must then be set again before further requests can succeed.
 */
import { Mutex } from '@nembra/controller-host';
import { hexToBytes } from '@noble/hashes/utils';
import { DisconnectedDevice, interrupted } from '../errors';
import type { LedgerBridge, LedgerTransport } from '../types';
import { EthereumAppClient } from './EthereumAppClient';

/** Connects to the device over a plain connection. */
export class LedgerTransportBridge implements LedgerBridge {
  readonly #turns = new Mutex();
  readonly #waiting = new Set<(error: Error) => void>();
  #transport: LedgerTransport | undefined;

  async updateTransportMethod(transport: LedgerTransport): Promise<void> {
    this.#transport = transport;
  }

  getPublicKey: LedgerBridge['getPublicKey'] = ({ hdPath }) => this.#ask((app) => app.getAddress(hdPath));

  deviceSignTransaction: LedgerBridge['deviceSignTransaction'] = ({ hdPath, tx }) =>
    this.#ask(async (app) => {
      const { v, r, s } = await app.signTransaction(hdPath, hexToBytes(tx));
      return { v: v.toString(16), r, s };
    });

  deviceSignMessage: LedgerBridge['deviceSignMessage'] = ({ hdPath, message }) =>
    this.#ask((app) => app.signMessage(hdPath, hexToBytes(message)));

  deviceSignTypedData: LedgerBridge['deviceSignTypedData'] = ({ hdPath, message }) =>
    this.#ask((app) => app.signTypedData(hdPath, message));

  deviceSignDelegationAuthorization: LedgerBridge['deviceSignDelegationAuthorization'] = ({
    hdPath,
    ...authorization
  }) =>
    this.#ask(async (app) => {
      const { v, r, s } = await app.signAuthorization(hdPath, authorization);
      return { v: v.toString(16), r, s };
    });

  getAppNameAndVersion: LedgerBridge['getAppNameAndVersion'] = () => this.#ask((app) => app.getAppNameAndVersion());

  openEthApp: LedgerBridge['openEthApp'] = () => this.#ask((app) => app.openApp('Ethereum'));

  closeApps: LedgerBridge['closeApps'] = () => this.#ask((app) => app.closeApp());

  interrupt(): void {
    if (this.#waiting.size === 0) return;
    // The field is emptied before the requests fail, so that a queued one whose turn comes next
    // finds no transport and sends nothing.
    const transport = this.#transport;
    this.#transport = undefined;
    // Otherwise the device would go on showing a request that was given up.
    void transport?.close().catch(() => undefined);
    for (const fail of this.#waiting) fail(interrupted());
  }

  /** Sends one request at a time, since a device mixes up the parts of parallel ones. */
  async #ask<Answer>(request: (app: EthereumAppClient) => Promise<Answer>): Promise<Answer> {
    let fail = (_error: Error) => {};
    const ended = new Promise<never>((_resolve, reject) => {
      fail = reject;
    });
    ended.catch(() => undefined);
    this.#waiting.add(fail);
    const work = this.#turns.run(async () => {
      // Read when the turn comes, not when the request was made, so a queued request uses a
      // transport set in the meantime.
      const transport = this.#transport;
      if (!transport) throw new DisconnectedDevice();
      // This race frees the turn on an interrupt even if the device never answers; the one below
      // also lets a request that is still queued fail at once.
      return Promise.race([request(new EthereumAppClient(transport)), ended]);
    });
    try {
      return await Promise.race([work, ended]);
    } finally {
      this.#waiting.delete(fail);
    }
  }
}

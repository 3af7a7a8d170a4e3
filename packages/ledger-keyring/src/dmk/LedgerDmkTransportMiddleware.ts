/*
 * Builds the Ethereum signer on first demand and keeps its promise, so that calls made at the same
 * time share one signer. A session id must be set first, or asking for a signer throws. A new id
 * drops the signer, which is bound to the session it was built for.
 */
import type { DeviceManagementKit } from '@ledgerhq/device-management-kit';
import type { SignerEth } from '@ledgerhq/device-signer-kit-ethereum';
import { DisconnectedDevice } from '../errors';
import { silentContextModule } from './silentContextModule';

/** Holds the session with the device, and the signer for its Ethereum app. */
export class LedgerDmkTransportMiddleware {
  readonly #kit: DeviceManagementKit;
  #sessionId: string | undefined;
  #signer: Promise<SignerEth> | undefined;

  constructor(kit: DeviceManagementKit) {
    this.#kit = kit;
  }

  setSessionId(sessionId: string): void {
    if (sessionId === this.#sessionId) return;
    this.#sessionId = sessionId;
    this.#signer = undefined;
  }

  getSessionId(): string {
    if (!this.#sessionId) throw new DisconnectedDevice();
    return this.#sessionId;
  }

  getEthSigner(): Promise<SignerEth> {
    this.#signer ??= this.#createSigner(this.getSessionId());
    return this.#signer;
  }

  async dispose(): Promise<void> {
    // The fields are emptied before the wait, so a request made while the kit disconnects already
    // finds no session.
    const sessionId = this.#sessionId;
    this.#sessionId = undefined;
    this.#signer = undefined;
    if (sessionId) await this.#kit.disconnect({ sessionId });
  }

  async #createSigner(sessionId: string): Promise<SignerEth> {
    const { SignerEthBuilder } = await import('@ledgerhq/device-signer-kit-ethereum');
    return new SignerEthBuilder({ dmk: this.#kit, sessionId }).withContextModule(silentContextModule).build();
  }
}

/*
 * Forwards device requests to whichever bridge is current, so a keyring can keep one bridge object
 * while the connection behind it changes. It starts with the plain bridge, and `use` swaps in
 * another.
 */
import { LedgerTransportBridge } from './plain/LedgerTransportBridge';
import type { LedgerBridge, LedgerTransport } from './types';

/** The bridge of every Ledger keyring. It uses the latest connection, also for a keyring that is created again. */
export class LedgerBridgeSwitch implements LedgerBridge {
  readonly #plain = new LedgerTransportBridge();
  #current: LedgerBridge = this.#plain;

  async updateTransportMethod(transport: LedgerTransport): Promise<void> {
    // The switch comes first, so a different bridge is interrupted before the plain one takes the
    // new transport.
    this.use(this.#plain);
    await this.#plain.updateTransportMethod(transport);
  }

  use(bridge: LedgerBridge): void {
    // Without this check, choosing the current bridge again would interrupt its own work.
    if (bridge === this.#current) return;
    this.#current.interrupt();
    this.#current = bridge;
  }

  /**
   * The arrow looks up `#current` at the time of the call, so it also works when detached from the
   * object.
   */
  getPublicKey: LedgerBridge['getPublicKey'] = (request) => this.#current.getPublicKey(request);
  deviceSignTransaction: LedgerBridge['deviceSignTransaction'] = (request) =>
    this.#current.deviceSignTransaction(request);
  deviceSignMessage: LedgerBridge['deviceSignMessage'] = (request) => this.#current.deviceSignMessage(request);
  deviceSignTypedData: LedgerBridge['deviceSignTypedData'] = (request) => this.#current.deviceSignTypedData(request);
  deviceSignDelegationAuthorization: LedgerBridge['deviceSignDelegationAuthorization'] = (request) =>
    this.#current.deviceSignDelegationAuthorization(request);
  getAppNameAndVersion = () => this.#current.getAppNameAndVersion();
  openEthApp = () => this.#current.openEthApp();
  closeApps = () => this.#current.closeApps();
  interrupt = () => this.#current.interrupt();
}

import { createKeyringStateError, ErrorCode } from '@nembra/hardware-wallet-sdk';
import type { QrKeyringBridge, QrScanRequest, QrScanResult } from './types';

/** For a host that answers each request itself. */
export class QrKeyringScannerBridge implements QrKeyringBridge {
  readonly requestScan: QrKeyringBridge['requestScan'];
  readonly rejectPendingScan: QrKeyringBridge['rejectPendingScan'];

  constructor({
    requestScan,
    rejectPendingScan = () => undefined,
  }: Partial<QrKeyringBridge> & Pick<QrKeyringBridge, 'requestScan'>) {
    this.requestScan = requestScan;
    this.rejectPendingScan = rejectPendingScan;
  }
}

type Pending = { resolve(result: QrScanResult): void; reject(error: Error): void };

/** For screens that answer later. One request is open at a time: a new one takes the place of the old, which fails. */
export class QrKeyringDeferredPromiseBridge implements QrKeyringBridge {
  readonly #onRequested: (request: QrScanRequest) => void;
  readonly #onEnded: () => void;
  #pending: Pending | undefined;

  constructor({
    onScanRequested,
    onScanEnded,
  }: { onScanRequested(request: QrScanRequest): void; onScanEnded(): void }) {
    this.#onRequested = onScanRequested;
    this.#onEnded = onScanEnded;
  }

  requestScan(request: QrScanRequest): Promise<QrScanResult> {
    this.rejectPendingScan();
    return new Promise((resolve, reject) => {
      this.#pending = { resolve, reject };
      this.#onRequested(request);
    });
  }

  resolvePendingScan(result: QrScanResult): void {
    this.#end()?.resolve(result);
  }

  rejectPendingScan(error: Error = createKeyringStateError(ErrorCode.UserCancelled)): void {
    this.#end()?.reject(error);
  }

  #end(): Pending | undefined {
    const pending = this.#pending;
    this.#pending = undefined;
    if (pending) this.#onEnded();
    return pending;
  }
}

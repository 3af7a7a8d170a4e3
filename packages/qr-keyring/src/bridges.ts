import { createKeyringStateError, ErrorCode } from '@nembra/hardware-wallet-sdk';
import type { AcceptsScan, QrKeyringBridge, QrScanRequest, QrScanResult } from './types';

/** For an app that handles each scan request in a callback. */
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

type Pending = { accepts?: AcceptsScan; resolve(result: QrScanResult): void; reject(error: Error): void };

/** For screens that answer later. Only one request is open at a time: a new one rejects the previous one. */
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

  requestScan(request: QrScanRequest, accepts?: AcceptsScan): Promise<QrScanResult> {
    this.rejectPendingScan();
    return new Promise((resolve, reject) => {
      this.#pending = { accepts, resolve, reject };
      this.#onRequested(request);
    });
  }

  /** Returns false for a result that the request does not accept; the request stays open. */
  async resolvePendingScan(result: QrScanResult): Promise<boolean> {
    const pending = this.#pending;
    const isAccepted = pending?.accepts ? await pending.accepts(result) : true;
    // The request may have been cancelled meanwhile.
    if (!pending || !isAccepted || pending !== this.#pending) return false;
    this.#end()?.resolve(result);
    return true;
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

import { QrScanRequestType } from '@nembra/hardware-wallet-sdk';
import { QrKeyringDeferredPromiseBridge } from '@nembra/qr-keyring';
import { scanCompleted, scanRequested } from '~/actions/qrKeyringScanner';
import { ReduxService } from '~/core/redux/ReduxService';

let scanner: QrKeyringDeferredPromiseBridge | undefined;

/** Returns the only connection between the QR keyring and the screens. Its pending request is in the store. */
export function getQrKeyringScanner(): QrKeyringDeferredPromiseBridge {
  scanner ??= new QrKeyringDeferredPromiseBridge({
    onScanRequested: (request) => ReduxService.store.dispatch(scanRequested(request)),
    onScanEnded: () => ReduxService.store.dispatch(scanCompleted()),
  });
  return scanner;
}

/**
 * Cancels a pending request for a device's accounts. A request for a signature continues, because it belongs to
 * another operation.
 */
export function giveUpPairing(): void {
  const { pendingScanRequest } = ReduxService.store.getState().qrKeyringScanner;
  if (pendingScanRequest?.type === QrScanRequestType.PAIR) getQrKeyringScanner().rejectPendingScan();
}

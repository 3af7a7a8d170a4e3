import { QrScanRequestType } from '@nembra/hardware-wallet-sdk';
import { QrKeyringDeferredPromiseBridge } from '@nembra/qr-keyring';
import { scanCompleted, scanRequested } from '~/actions/qrKeyringScanner';
import { ReduxService } from '~/core/redux/ReduxService';

let scanner: QrKeyringDeferredPromiseBridge | undefined;

/** The one way between the keyring of QR devices and the screens: what it waits for stands in the store. */
export function getQrKeyringScanner(): QrKeyringDeferredPromiseBridge {
  scanner ??= new QrKeyringDeferredPromiseBridge({
    onScanRequested: (request) => ReduxService.store.dispatch(scanRequested(request)),
    onScanEnded: () => ReduxService.store.dispatch(scanCompleted()),
  });
  return scanner;
}

/** Ends the wait for a device's accounts. One for a signature goes on: it belongs to somebody else. */
export function giveUpPairing(): void {
  const { pendingScanRequest } = ReduxService.store.getState().qrKeyringScanner;
  if (pendingScanRequest?.type === QrScanRequestType.PAIR) getQrKeyringScanner().rejectPendingScan();
}

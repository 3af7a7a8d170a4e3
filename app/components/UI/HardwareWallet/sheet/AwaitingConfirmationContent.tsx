import { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { strings } from '~/locales/i18n';
import { QrSigningInfo } from '../qr/QrSigningInfo';
import { DeviceDrawing } from './DeviceDrawing';
import { CancelButton, SheetPage } from './pieces';
import { Steps } from './Steps';

export type AwaitingConfirmationContentProps = {
  deviceType: HardwareWalletType;
  operationType: string;
  onCancel(): void;
  openScannerOnMount: boolean;
  onQrScannerOpened(): void;
};

export function AwaitingConfirmationContent({
  deviceType,
  operationType,
  onCancel,
  openScannerOnMount,
  onQrScannerOpened,
}: AwaitingConfirmationContentProps) {
  if (deviceType === HardwareWalletType.Qr) {
    return (
      <QrSigningInfo onCancel={onCancel} opensScanner={openScannerOnMount} onQrScannerOpened={onQrScannerOpened} />
    );
  }
  const isPayment = operationType === 'transaction';
  return (
    <SheetPage
      picture={<DeviceDrawing walletType={deviceType} />}
      title={strings('hardware_wallet.awaiting_confirmation.title')}
      description={strings(
        isPayment
          ? 'hardware_wallet.awaiting_confirmation.transaction'
          : 'hardware_wallet.awaiting_confirmation.message',
      )}
      buttons={<CancelButton onPress={onCancel} />}
    >
      <Steps walletType={deviceType} current="approve" />
    </SheetPage>
  );
}

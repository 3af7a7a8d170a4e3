import { ConnectionStatus } from '@nembra/hardware-wallet-sdk';
import type { HardwareWalletContextValue } from '~/core/HardwareWallets';
import { AwaitingAppContent } from './AwaitingAppContent';
import { AwaitingConfirmationContent } from './AwaitingConfirmationContent';
import { ConnectingContent } from './ConnectingContent';
import { DeviceSelectionContent } from './DeviceSelectionContent';
import { ErrorContent } from './ErrorContent';
import { SuccessContent } from './SuccessContent';

type HardwareWalletBottomSheetProps = {
  wallet: HardwareWalletContextValue;
  successAutoDismissMs?: number;
};

/** The sheet's content for the current state of the connection. */
export function HardwareWalletBottomSheet({ wallet, successAutoDismissMs }: HardwareWalletBottomSheetProps) {
  const { walletType: deviceType, connectionState: state, cancel } = wallet;
  if (!deviceType) return null;
  switch (state.status) {
    case ConnectionStatus.Ready:
      return <SuccessContent deviceType={deviceType} onDismiss={cancel} autoDismissMs={successAutoDismissMs} />;
    case ConnectionStatus.Scanning:
      return (
        <DeviceSelectionContent
          devices={wallet.devices}
          selectedDevice={wallet.selectedDevice}
          isScanning={wallet.isScanning}
          deviceType={deviceType}
          onSelect={wallet.selectDevice}
          onConfirm={wallet.confirmDevice}
          onRescan={wallet.rescan}
          onCancel={cancel}
        />
      );
    case ConnectionStatus.Connecting:
    case ConnectionStatus.Connected:
      return <ConnectingContent deviceType={deviceType} onCancel={cancel} />;
    case ConnectionStatus.AwaitingApp:
      return (
        <AwaitingAppContent
          deviceType={deviceType}
          requiredApp={state.appName}
          onContinue={() => void wallet.retry()}
          onCancel={cancel}
        />
      );
    case ConnectionStatus.AwaitingConfirmation:
      return (
        <AwaitingConfirmationContent
          deviceType={deviceType}
          operationType={state.operationType}
          onCancel={cancel}
          openScannerOnMount={wallet.opensQrScanner}
          onQrScannerOpened={wallet.noteQrScannerOpened}
        />
      );
    case ConnectionStatus.ErrorState:
      return (
        <ErrorContent
          error={state.error}
          deviceType={deviceType}
          onContinue={() => void wallet.retry()}
          onDismiss={cancel}
        />
      );
    default:
      return null;
  }
}

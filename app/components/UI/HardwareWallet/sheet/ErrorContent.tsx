import { Button, Icon } from '@nembra/design-system';
import type { HardwareWalletError, HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import {
  getIconColorForErrorCode,
  getIconForErrorCode,
  getMessageForErrorCode,
  getRecoveryActionForErrorCode,
  getTitleForErrorCode,
  RecoveryAction,
} from '~/core/HardwareWallets';
import { strings } from '~/locales/i18n';
import { camera } from '~/platform/camera';
import { HardwareWalletSheetTestIds } from '../testIds';
import { CancelButton, SheetPage } from './pieces';

type ErrorContentProps = {
  error: HardwareWalletError;
  deviceType: HardwareWalletType;
  onContinue(): void;
  onDismiss(): void;
};

export function ErrorContent({ error, deviceType, onContinue, onDismiss }: ErrorContentProps) {
  const action = getRecoveryActionForErrorCode(error.code);
  const retry = (
    <Button
      key="retry"
      size="lg"
      isFullWidth
      variant={action === RecoveryAction.OPEN_SETTINGS ? 'secondary' : 'primary'}
      testID={HardwareWalletSheetTestIds.CONTINUE_BUTTON}
      onPress={onContinue}
    >
      {strings('hardware_wallet.try_again')}
    </Button>
  );
  const buttons = {
    [RecoveryAction.RETRY]: [<CancelButton key="cancel" onPress={onDismiss} />, retry],
    [RecoveryAction.OPEN_SETTINGS]: [
      retry,
      <Button
        key="settings"
        size="lg"
        isFullWidth
        testID={HardwareWalletSheetTestIds.SETTINGS_BUTTON}
        // Opens this app's page in the phone's settings, which lists its permissions.
        onPress={() => void camera.openSettings()}
      >
        {strings('hardware_wallet.open_settings')}
      </Button>,
    ],
    [RecoveryAction.ACKNOWLEDGE]: [
      <Button key="close" size="lg" isFullWidth testID={HardwareWalletSheetTestIds.CANCEL_BUTTON} onPress={onDismiss}>
        {strings('controls.got_it')}
      </Button>,
    ],
  };
  return (
    <SheetPage
      picture={<Icon name={getIconForErrorCode(error.code)} color={getIconColorForErrorCode(error.code)} size="xl" />}
      title={getTitleForErrorCode(error.code, deviceType)}
      description={getMessageForErrorCode(error.code, deviceType)}
      buttons={buttons[action]}
    />
  );
}

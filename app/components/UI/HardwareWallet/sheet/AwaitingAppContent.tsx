import { Button } from '@nembra/design-system';
import type { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { getHardwareWalletName } from '~/core/HardwareWallets';
import { strings } from '~/locales/i18n';
import { HardwareWalletSheetTestIds } from '../testIds';
import { DeviceDrawing } from './DeviceDrawing';
import { CancelButton, SheetPage } from './pieces';
import { Steps } from './Steps';

type AwaitingAppContentProps = {
  deviceType: HardwareWalletType;
  requiredApp: string;
  onContinue(): void;
  onCancel(): void;
};

export function AwaitingAppContent({ deviceType, requiredApp: app, onContinue, onCancel }: AwaitingAppContentProps) {
  const device = getHardwareWalletName(deviceType);
  return (
    <SheetPage
      picture={<DeviceDrawing walletType={deviceType} />}
      title={strings('hardware_wallet.awaiting_app.title', { app })}
      description={strings('hardware_wallet.awaiting_app.description', { app, device })}
      buttons={[
        <CancelButton key="cancel" onPress={onCancel} />,
        <Button
          key="continue"
          size="lg"
          isFullWidth
          testID={HardwareWalletSheetTestIds.CONTINUE_BUTTON}
          onPress={onContinue}
        >
          {strings('hardware_wallet.continue')}
        </Button>,
      ]}
    >
      <Steps walletType={deviceType} current="app" />
    </SheetPage>
  );
}

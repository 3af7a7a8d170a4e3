import type { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { getHardwareWalletName } from '~/core/HardwareWallets';
import { strings } from '~/locales/i18n';
import { DeviceDrawing } from './DeviceDrawing';
import { CancelButton, SheetPage } from './pieces';
import { Steps } from './Steps';

export function ConnectingContent({ deviceType, onCancel }: { deviceType: HardwareWalletType; onCancel(): void }) {
  const device = getHardwareWalletName(deviceType);
  return (
    <SheetPage
      picture={<DeviceDrawing walletType={deviceType} isLinked={false} />}
      title={strings('hardware_wallet.connecting.title', { device })}
      description={strings('hardware_wallet.connecting.description')}
      buttons={<CancelButton onPress={onCancel} />}
    >
      <Steps walletType={deviceType} current="connect" />
    </SheetPage>
  );
}

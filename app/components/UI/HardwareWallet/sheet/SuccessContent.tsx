import { Button, Icon } from '@nembra/design-system';
import type { HardwareWalletType } from '@nembra/hardware-wallet-sdk';
import { useEffect, useEffectEvent } from 'react';
import { getHardwareWalletName } from '~/core/HardwareWallets';
import { strings } from '~/locales/i18n';
import { HardwareWalletSheetTestIds } from '../testIds';
import { SheetPage } from './pieces';

type SuccessContentProps = { deviceType: HardwareWalletType; onDismiss(): void; autoDismissMs?: number };

/** The device is ready, but the action that needed it has ended: the user must start it again. */
export function SuccessContent({ deviceType, onDismiss, autoDismissMs }: SuccessContentProps) {
  const dismiss = useEffectEvent(onDismiss);
  useEffect(() => {
    if (autoDismissMs === undefined) return;
    const timer = setTimeout(() => dismiss(), autoDismissMs);
    return () => clearTimeout(timer);
  }, [autoDismissMs]);

  return (
    <SheetPage
      picture={<Icon name="Check" color="success-default" size="xl" />}
      title={strings('hardware_wallet.ready.title', { device: getHardwareWalletName(deviceType) })}
      description={strings('hardware_wallet.ready.description')}
      buttons={
        <Button size="lg" isFullWidth testID={HardwareWalletSheetTestIds.CONTINUE_BUTTON} onPress={onDismiss}>
          {strings('controls.got_it')}
        </Button>
      }
    />
  );
}

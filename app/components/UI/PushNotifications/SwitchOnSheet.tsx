import { Button, ButtonSize, ToastSeverity, toast } from '@nembra/design-system';
import { useState } from 'react';
import { TitledSheet, type TitledSheetProps } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';

type SwitchOnSheetProps = Omit<TitledSheetProps, 'footer'> & { switchOn(): Promise<void>; buttonTestID: string };

/** Offers to switch on missing notification settings, and shows an error when this fails. */
export function SwitchOnSheet({ switchOn, buttonTestID, ...sheet }: SwitchOnSheetProps) {
  const [isSwitching, setSwitching] = useState(false);

  async function press(): Promise<void> {
    setSwitching(true);
    try {
      await switchOn();
    } catch (error) {
      AppLogger.error(error, 'Notifications could not be switched on');
      toast({ title: strings('notifications.enable_failed'), severity: ToastSeverity.Danger });
    } finally {
      setSwitching(false);
    }
  }

  return (
    <TitledSheet
      {...sheet}
      footer={
        <Button
          size={ButtonSize.Lg}
          isFullWidth
          isLoading={isSwitching}
          onPress={() => void press()}
          testID={buttonTestID}
        >
          {strings('notifications.disabled.enable')}
        </Button>
      }
    />
  );
}

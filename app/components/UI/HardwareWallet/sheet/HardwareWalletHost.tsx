import { BottomSheet, type BottomSheetRef } from '@nembra/design-system';
import { ConnectionStatus } from '@nembra/hardware-wallet-sdk';
import { useEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { useHardwareWallet } from '~/core/HardwareWallets';
import { strings } from '~/locales/i18n';
import { useHardwareWalletAnalytics } from '../analytics/useHardwareWalletAnalytics';
import { HardwareWalletSheetTestIds } from '../testIds';
import { HardwareWalletBottomSheet } from './HardwareWalletBottomSheet';

/** Opens the sheet while there is something to say of a device, and keeps its last words while it closes. */
export function HardwareWalletHost() {
  const wallet = useHardwareWallet();
  useHardwareWalletAnalytics(wallet);
  const isActive = wallet.connectionState.status !== ConnectionStatus.Disconnected;
  const [last, setLast] = useState(wallet);
  if (isActive && last !== wallet) setLast(wallet);
  const [isOpen, setIsOpen] = useState(isActive);
  if (isActive && !isOpen) setIsOpen(true);

  const sheet = useRef<BottomSheetRef>(null);
  useEffect(() => {
    if (isActive) Keyboard.dismiss();
    if (isActive) sheet.current?.onOpenBottomSheet();
    else sheet.current?.onCloseBottomSheet();
  }, [isActive]);

  if (!isOpen) return null;
  return (
    <BottomSheet
      ref={sheet}
      accessibilityLabel={strings('hardware_wallet.sheet')}
      testID={HardwareWalletSheetTestIds.SHEET}
      onClose={() => {
        setIsOpen(false);
        wallet.cancel();
      }}
    >
      <HardwareWalletBottomSheet wallet={isActive ? wallet : last} />
    </BottomSheet>
  );
}

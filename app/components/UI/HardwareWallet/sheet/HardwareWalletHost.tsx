import { BottomSheet, type BottomSheetRef } from '@nembra/design-system';
import { ConnectionStatus } from '@nembra/hardware-wallet-sdk';
import { useEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { useHardwareWallet } from '~/core/HardwareWallets';
import { strings } from '~/locales/i18n';
import { useHardwareWalletAnalytics } from '../analytics/useHardwareWalletAnalytics';
import { HardwareWalletSheetTestIds } from '../testIds';
import { HardwareWalletBottomSheet } from './HardwareWalletBottomSheet';

/** Opens the sheet while a device is in use, and keeps its last content while it closes. */
export function HardwareWalletHost() {
  const wallet = useHardwareWallet();
  useHardwareWalletAnalytics(wallet);
  const isActive = wallet.connectionState.status !== ConnectionStatus.Disconnected;
  const [last, setLast] = useState(wallet);
  if (isActive && last !== wallet) setLast(wallet);
  // A new request may start while the previous sheet is still closing. Each request has its own sheet, so that the end
  // of the old one does not cancel the new one.
  const [request, setRequest] = useState(0);
  const [closed, setClosed] = useState(0);
  const [wasActive, setWasActive] = useState(false);
  if (isActive !== wasActive) setWasActive(isActive);
  if (isActive && (!wasActive || closed === request)) setRequest(request + 1);

  const sheet = useRef<BottomSheetRef>(null);
  useEffect(() => {
    if (isActive) Keyboard.dismiss();
    else sheet.current?.onCloseBottomSheet(() => {});
  }, [isActive]);

  if (closed === request) return null;
  return (
    <BottomSheet
      key={request}
      ref={sheet}
      accessibilityLabel={strings('hardware_wallet.sheet')}
      testID={HardwareWalletSheetTestIds.SHEET}
      onClose={(hasEnded) => {
        setClosed((last) => Math.max(last, request));
        // The user has closed the sheet, which cancels the request.
        if (!hasEnded) wallet.cancel();
      }}
    >
      <HardwareWalletBottomSheet wallet={isActive ? wallet : last} />
    </BottomSheet>
  );
}

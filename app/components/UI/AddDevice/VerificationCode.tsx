import { type BottomSheetRef, Text, TextColor, TextVariant } from '@nembra/design-system';
import { QrSyncActionTypes, QrSyncPhases } from '@nembra/qr-sync-controller';
import { StackActions, useNavigation, useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectQrSyncControllerState } from '~/selectors/qrSyncController';
import { AddDeviceToWalletTestIds as ids } from './testIds';

/** Shows the code to enter on the other device. Closing the sheet cancels the sync. */
export function VerificationCode() {
  const navigation = useNavigation();
  const { key } = useRoute();
  const sheet = useRef<BottomSheetRef>(null);
  const { otp } = useSelector(selectQrSyncControllerState);
  // Keeps the code visible while the sheet closes.
  const [code] = useState(otp);
  useEffect(() => {
    if (!otp) sheet.current?.onCloseBottomSheet();
  }, [otp]);

  function close(): void {
    // Remove only this sheet: a screen that opened above it must stay.
    const stack = navigation.getState();
    if (stack?.routes.some((route) => route.key === key)) {
      navigation.dispatch({ ...StackActions.pop(), source: key, target: stack.key });
    }
    const { QrSyncController } = EngineHolder.context;
    if (QrSyncController.state.phase !== QrSyncPhases.DISPLAYING_OTP) return;
    void QrSyncController.notifyPeerAndEndSession(QrSyncActionTypes.SYNC_CANCEL);
  }

  return (
    <TitledSheet ref={sheet} title={strings('app_settings.add_device.verification_title')} onClose={close}>
      <Text color={TextColor.TextAlternative}>{strings('app_settings.add_device.verification_description')}</Text>
      <Text
        variant={TextVariant.DisplayLg}
        testID={ids.VERIFICATION_CODE}
        accessibilityLabel={code?.split('').join(' ')}
        twClassName="py-8 text-center"
      >
        {code?.replace(/^(...)/, '$1 ')}
      </Text>
    </TitledSheet>
  );
}

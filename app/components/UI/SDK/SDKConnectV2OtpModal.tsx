import {
  type BottomSheetRef,
  Button,
  QuoteCountdown,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { getSdkConnectV2Registry } from '~/core/SDKConnectV2';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { SDKConnectV2OtpModalSelectors as ids } from './testIds';

/**
 * Shows a code that the user enters in the other app, which proves that it is connected to this phone. Closing the
 * sheet cancels the connection.
 */
export function SDKConnectV2OtpModal() {
  const tw = useTailwind();
  const closeScreen = useCloseScreen();
  const sheet = useRef<BottomSheetRef>(null);
  const { otp, dappName, deadline } = useParams<RouteParams[typeof RouteNames.SHEET.SDK_CONNECT_V2_OTP]>();
  const [lifeMs] = useState(() => Math.max(deadline - Date.now(), 1000));

  function callOff(): void {
    closeScreen();
    getSdkConnectV2Registry()
      .hostapp.cancelOtp()
      .catch((error) => AppLogger.error(error, 'A connection could not be called off'));
  }

  return (
    <TitledSheet
      ref={sheet}
      testID={ids.CONTAINER}
      title={strings('sdk_connect_v2.otp.title')}
      onClose={callOff}
      footer={
        <Button
          variant="secondary"
          isFullWidth
          testID={ids.CLOSE_BUTTON}
          onPress={() => sheet.current?.onCloseBottomSheet()}
        >
          {strings('sdk_connect_v2.otp.close')}
        </Button>
      }
    >
      <View style={tw('gap-5 pb-2')}>
        <Text
          testID={ids.OTP_CODE}
          variant={TextVariant.DisplayLg}
          accessibilityLabel={strings('sdk_connect_v2.otp.spoken_code', { code: [...otp].join(' ') })}
        >
          {`${otp.slice(0, 3)} ${otp.slice(3)}`}
        </Text>
        <QuoteCountdown
          testID={ids.COUNTDOWN}
          expiresAt={deadline}
          lifeMs={lifeMs}
          describe={({ seconds }) =>
            seconds > 0 ? strings('sdk_connect_v2.otp.time_left', { seconds }) : strings('sdk_connect_v2.otp.expired')
          }
        />
        <Text>
          {dappName
            ? strings('sdk_connect_v2.otp.where', { app: dappName })
            : strings('sdk_connect_v2.otp.where_nameless')}
        </Text>
        <Text testID={ids.SECURITY_NOTICE} color={TextColor.TextAlternative}>
          {strings('sdk_connect_v2.otp.notice')}
        </Text>
      </View>
    </TitledSheet>
  );
}

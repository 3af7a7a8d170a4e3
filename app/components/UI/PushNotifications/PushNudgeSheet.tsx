import {
  AvatarIcon,
  type BottomSheetRef,
  Button,
  ButtonSize,
  Text,
  TextColor,
  ToastSeverity,
  toast,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { NotificationsService, resolveNativePushPermissionStatus } from '~/core/NotificationsService';
import { useEnableNotifications } from '~/hooks/notifications/useEnableNotifications';
import { usePushNotificationsToggle } from '~/hooks/notifications/usePushNotificationsToggle';
import { strings } from '~/locales/i18n';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';
import { AppLogger } from '~/util/logger';
import { PushNudgeSheetSelectorsIDs as ids } from './testIds';

/** Offers to switch on whatever keeps a push from arriving. */
export function PushNudgeSheet() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const isEnabled = useSelector(selectIsNembraNotificationsEnabled);
  const { enableNotifications } = useEnableNotifications();
  const { togglePushNotification } = usePushNotificationsToggle();
  const [isSwitching, setSwitching] = useState(false);

  async function turnOn(): Promise<void> {
    setSwitching(true);
    try {
      await (isEnabled ? togglePushNotification(true) : enableNotifications());
      const { nativeOsPermissionEnabled, nativeOsPermissionPromptable } = await resolveNativePushPermissionStatus();
      // Refused before: the phone asks no more.
      const isUpToPhone = !nativeOsPermissionEnabled && !nativeOsPermissionPromptable;
      sheet.current?.onCloseBottomSheet(isUpToPhone ? () => NotificationsService.openSystemSettings() : undefined);
    } catch (error) {
      AppLogger.error(error, 'The pushes were not switched on');
      toast({ title: strings('notifications.enable_failed'), severity: ToastSeverity.Danger });
    } finally {
      setSwitching(false);
    }
  }

  return (
    <TitledSheet
      ref={sheet}
      goBack={goBack}
      testID={ids.CONTAINER}
      title={strings('notifications.nudge.title')}
      footer={
        <Button
          size={ButtonSize.Lg}
          isFullWidth
          isLoading={isSwitching}
          onPress={() => void turnOn()}
          testID={ids.BUTTON_TURN_ON}
        >
          {strings('notifications.disabled.enable')}
        </Button>
      }
    >
      <View style={tw('items-center gap-3 pb-2')}>
        <AvatarIcon iconName="Notification" size="xl" />
        <Text color={TextColor.TextAlternative}>{strings('notifications.nudge.body')}</Text>
      </View>
    </TitledSheet>
  );
}

import { AvatarIcon, type BottomSheetRef, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { NotificationsService, resolveNativePushPermissionStatus } from '~/core/NotificationsService';
import { useEnableNotifications } from '~/hooks/notifications/useEnableNotifications';
import { usePushNotificationsToggle } from '~/hooks/notifications/usePushNotificationsToggle';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';
import { useParams } from '~/util/navigation/navUtils';
import { SwitchOnSheet } from './SwitchOnSheet';
import { PushNudgeSheetSelectorsIDs as ids } from './testIds';

/** Offers to switch on whatever prevents push notifications. */
export function PushNudgeSheet() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { isForRequests } = useParams<RouteParams[typeof RouteNames.SHEET.PUSH_NOTIFICATION_NUDGE]>();
  const sheet = useRef<BottomSheetRef>(null);
  const isEnabled = useSelector(selectIsNembraNotificationsEnabled);
  const { enableNotifications } = useEnableNotifications();
  const { togglePushNotification } = usePushNotificationsToggle();

  async function switchOn(): Promise<void> {
    await (isEnabled ? togglePushNotification(true) : enableNotifications());
    const { nativeOsPermissionEnabled, nativeOsPermissionPromptable } = await resolveNativePushPermissionStatus();
    // After a refusal the phone shows no further dialog, so open its settings.
    const isUpToPhone = !nativeOsPermissionEnabled && !nativeOsPermissionPromptable;
    sheet.current?.onCloseBottomSheet(isUpToPhone ? () => NotificationsService.openSystemSettings() : undefined);
  }

  return (
    <SwitchOnSheet
      ref={sheet}
      goBack={goBack}
      testID={ids.CONTAINER}
      title={strings(isForRequests ? 'notifications.nudge.title' : 'notifications.disabled.title')}
      switchOn={switchOn}
      buttonTestID={ids.BUTTON_TURN_ON}
    >
      <View style={tw('items-start gap-3 pb-2')}>
        <AvatarIcon iconName="Notification" size="xl" />
        <Text color={TextColor.TextAlternative}>
          {strings(isForRequests ? 'notifications.nudge.body' : 'notifications.disabled.message')}
        </Text>
      </View>
    </SwitchOnSheet>
  );
}

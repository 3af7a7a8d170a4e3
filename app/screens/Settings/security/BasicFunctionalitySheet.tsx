import {
  AvatarIcon,
  type BottomSheetRef,
  Button,
  ButtonRow,
  FontWeight,
  Text,
  TextColor,
  ToastSeverity,
  toast,
  useControlWords,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { toggleBasicFunctionality } from '~/actions/settings';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { BulletPoint } from '~/component-library/components/Texts/BulletPoint';
import { KestlyticsEvents } from '~/core/Analytics';
import { useEnableNotifications } from '~/hooks/notifications/useEnableNotifications';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { selectIsBackupAndSyncEnabled } from '~/selectors/identity';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

const FEATURES = ['prices', 'history', 'checks', 'chains', 'earning'] as const;

/** Explains what the outside services are needed for, before they are turned off or on. */
export function BasicFunctionalitySheet() {
  const tw = useTailwind();
  const words = useControlWords();
  const { goBack } = useNavigation();
  const params = useParams<{ caller?: string }>();
  const { enableNotifications } = useEnableNotifications();
  const dispatch = useDispatch();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const sheet = useRef<BottomSheetRef>(null);
  const isEnabled = useSelector(selectBasicFunctionalityEnabled);
  const isNotifying = useSelector(selectIsNembraNotificationsEnabled);
  const isSyncing = useSelector(selectIsBackupAndSyncEnabled);
  const wish = isEnabled ? 'off' : 'on';

  function toggle(): void {
    dispatch(toggleBasicFunctionality(!isEnabled));
    const { BASIC_FUNCTIONALITY_DISABLED, BASIC_FUNCTIONALITY_ENABLED, SETTINGS_UPDATED } = KestlyticsEvents;
    trackEvent(createEventBuilder(isEnabled ? BASIC_FUNCTIONALITY_DISABLED : BASIC_FUNCTIONALITY_ENABLED).build());
    const change = {
      settings_group: 'security_privacy',
      settings_type: 'basic_functionality',
      old_value: isEnabled,
      new_value: !isEnabled,
      was_notifications_on: isEnabled && isNotifying,
      was_profile_syncing_on: isEnabled && isSyncing,
    };
    trackEvent(createEventBuilder(SETTINGS_UPDATED).addProperties(change).build());
    // The user came from the notification switch, which needs these services, so turn notifications on as well.
    if (params?.caller === RouteNames.SETTINGS.NOTIFICATIONS && !isEnabled) switchNotificationsOn();
  }

  function switchNotificationsOn(): void {
    enableNotifications().catch((error) => {
      AppLogger.error(error, 'Notifications were not switched on');
      toast({ title: strings('notifications.enable_failed'), severity: ToastSeverity.Danger });
    });
  }

  return (
    <TitledSheet
      ref={sheet}
      title={strings('app_settings.basic_functionality.title')}
      goBack={goBack}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={() => sheet.current?.onCloseBottomSheet()}>
            {words.cancel}
          </Button>
          <Button
            isFullWidth
            testID={ids.BASIC_FUNCTIONALITY_CONFIRM_BUTTON}
            isDanger={isEnabled}
            onPress={() => sheet.current?.onCloseBottomSheet(toggle)}
          >
            {strings(isEnabled ? 'app_settings.turn_off' : 'app_settings.turn_on')}
          </Button>
        </ButtonRow>
      }
    >
      <View style={tw('gap-2 pb-2')}>
        <View style={tw('items-start pb-2')}>
          <AvatarIcon iconName={isEnabled ? 'Danger' : 'Global'} size="xl" />
        </View>
        <Text color={TextColor.TextAlternative}>{strings(`app_settings.basic_functionality.${wish}_description`)}</Text>
        <Text fontWeight={FontWeight.Medium} twClassName="pt-2">
          {strings(`app_settings.basic_functionality.${wish}_subtitle`)}
        </Text>
        {FEATURES.map((feature) => (
          <BulletPoint key={feature}>{strings(`app_settings.basic_functionality.feature_${feature}`)}</BulletPoint>
        ))}
      </View>
    </TitledSheet>
  );
}

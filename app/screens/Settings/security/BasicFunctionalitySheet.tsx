import {
  AvatarIcon,
  type BottomSheetRef,
  Button,
  ButtonRow,
  FontWeight,
  Text,
  TextColor,
  useControlWords,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { toggleBasicFunctionality } from '~/actions/settings';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { selectIsBackupAndSyncEnabled } from '~/selectors/identity';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { useAnalytics } from '~/util/analytics';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

const FEATURES = ['prices', 'history', 'checks'] as const;

/** Says what the outside services are good for, before they are switched off or on. */
export function BasicFunctionalitySheet() {
  const tw = useTailwind();
  const words = useControlWords();
  const { goBack } = useNavigation();
  const dispatch = useDispatch();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const sheet = useRef<BottomSheetRef>(null);
  const isEnabled = useSelector(selectBasicFunctionalityEnabled);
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
      // The wallet has none.
      was_notifications_on: false,
      was_profile_syncing_on: isEnabled && isSyncing,
    };
    trackEvent(createEventBuilder(SETTINGS_UPDATED).addProperties(change).build());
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
        <View style={tw('items-center pb-2')}>
          <AvatarIcon iconName={isEnabled ? 'Danger' : 'Global'} size="xl" />
        </View>
        <Text color={TextColor.TextAlternative}>{strings(`app_settings.basic_functionality.${wish}_description`)}</Text>
        <Text fontWeight={FontWeight.Medium} twClassName="pt-2">
          {strings(`app_settings.basic_functionality.${wish}_subtitle`)}
        </Text>
        {FEATURES.map((feature) => (
          <Text key={feature} color={TextColor.TextAlternative}>
            {`•  ${strings(`app_settings.basic_functionality.feature_${feature}`)}`}
          </Text>
        ))}
      </View>
    </TitledSheet>
  );
}

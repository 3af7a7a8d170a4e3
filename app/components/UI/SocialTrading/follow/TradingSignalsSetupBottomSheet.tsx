import {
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
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { ThresholdChoiceList, useNotificationPreferences } from '~/components/UI/TradingSignals';
import { strings } from '~/locales/i18n';
import { TradingSignalsSetupBottomSheetSelectorsIDs as ids } from '../testIds';
import { ChannelSwitch } from './ChannelSwitch';

const tellUnchanged = () =>
  toast({ title: strings('social_leaderboard.follow_failed'), severity: ToastSeverity.Danger });

/** Selects how the user is notified of followed traders' trades. */
export function TradingSignalsSetupBottomSheet() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  const preferences = useNotificationPreferences();

  const save = async (write: Promise<void>) => {
    try {
      await write;
    } catch (error) {
      tellUnchanged();
      throw error;
    }
  };
  return (
    <TitledSheet
      ref={sheet}
      title={strings('social_leaderboard.setup.title')}
      goBack={goBack}
      closeButtonProps={{ testID: ids.CLOSE_BUTTON }}
      testID={ids.CONTAINER}
      footer={
        <Button size={ButtonSize.Lg} isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()}>
          {strings('social_leaderboard.setup.done')}
        </Button>
      }
    >
      <View style={tw('gap-4')}>
        <Text color={TextColor.TextAlternative}>{strings('social_leaderboard.setup.text')}</Text>
        <ChannelSwitch channel="pushNotificationsEnabled" save={save} />
        <ChannelSwitch channel="inAppNotificationsEnabled" save={save} />
        <ThresholdChoiceList preferences={preferences} save={save} isDisabled={false} getTestID={ids.THRESHOLD} />
      </View>
    </TitledSheet>
  );
}

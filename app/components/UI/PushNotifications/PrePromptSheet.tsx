import {
  AvatarIcon,
  type BottomSheetRef,
  Button,
  ButtonRow,
  ButtonVariant,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { pushPrePromptAnswered } from '~/actions/pushPermission';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { usePushPermissionNotificationSetup } from '~/hooks/notifications/usePushPermissionNotificationSetup';
import { strings } from '~/locales/i18n';
import type { RootState } from '~/store/types';
import { ExistingUserSheetSelectorsIDs, NewUserSheetSelectorsIDs } from './testIds';

/** For a user who has never had notifications. */
export const NewUserSheet = () => (
  <PrePromptSheet
    ids={NewUserSheetSelectorsIDs}
    title={strings('notifications.pre_prompt.new_user_title')}
    body={strings('notifications.pre_prompt.new_user_body')}
  />
);

/** For a user who has notifications in the app, but no push notifications. */
export const ExistingUserSheet = () => (
  <PrePromptSheet
    ids={ExistingUserSheetSelectorsIDs}
    title={strings('notifications.pre_prompt.existing_user_title')}
    body={strings('notifications.pre_prompt.existing_user_body')}
  />
);

type PrePromptProps = { ids: Record<keyof typeof NewUserSheetSelectorsIDs, string>; title: string; body: string };

/**
 * Explains push notifications before the system dialog, which the phone shows only once. Closing the sheet means no.
 */
function PrePromptSheet({ ids, title, body }: PrePromptProps) {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const dispatch = useDispatch();
  const sheet = useRef<BottomSheetRef>(null);
  const isAnswered = useRef(false);
  const { enableNotificationsInBackground, requestPushPermission } = usePushPermissionNotificationSetup();
  const hasRefusedMarketing = useSelector((state: RootState) => state.security.dataCollectionForMarketing === false);

  function answer(isYes: boolean): void {
    if (isAnswered.current) return;
    isAnswered.current = true;
    dispatch(pushPrePromptAnswered());
    // Open the system dialog after the sheet has closed. If the user declines it, notifications still appear in the
    // app.
    sheet.current?.onCloseBottomSheet(() => {
      if (isYes) void requestPushPermission().then(enableNotificationsInBackground);
    });
  }

  return (
    <TitledSheet
      ref={sheet}
      testID={ids.CONTAINER}
      title={title}
      titleProps={{ testID: ids.TITLE }}
      goBack={() => {
        answer(false);
        goBack();
      }}
      footer={
        <ButtonRow>
          <Button
            isFullWidth
            variant={ButtonVariant.Secondary}
            testID={ids.BUTTON_NOT_NOW}
            onPress={() => answer(false)}
          >
            {strings('notifications.pre_prompt.not_now')}
          </Button>
          <Button isFullWidth testID={ids.BUTTON_YES} onPress={() => answer(true)}>
            {strings('notifications.pre_prompt.yes')}
          </Button>
        </ButtonRow>
      }
    >
      <View style={tw('items-start gap-3 pb-2')}>
        <AvatarIcon iconName="Notification" size="xl" />
        <Text color={TextColor.TextAlternative} testID={ids.BODY}>
          {body}
        </Text>
        {hasRefusedMarketing ? null : (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="self-stretch">
            {strings('notifications.pre_prompt.marketing_note')}
          </Text>
        )}
      </View>
    </TitledSheet>
  );
}

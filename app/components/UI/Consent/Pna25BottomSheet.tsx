import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useDispatch } from 'react-redux';
import { storePna25Acknowledged } from '~/actions/legalNotices';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { openInMain } from '~/util/navigation/openInMain';
import { Pna25BottomSheetSelectorsIDs as ids } from './testIds';

const { SETTINGS, SETTINGS_VIEW } = RouteNames;

/** Tells users who share usage data about a change in it, until they have read it. */
export function Pna25BottomSheet() {
  const navigation = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  const sheet = useRef<BottomSheetRef>(null);

  function acknowledge(then?: () => void): void {
    dispatch(storePna25Acknowledged());
    sheet.current?.onCloseBottomSheet(then);
  }

  const openSettings = () =>
    openInMain(navigation, {
      screen: SETTINGS_VIEW,
      params: { screen: SETTINGS.SECURITY_SETTINGS, params: { scrollToSection: 'kestlytics' } },
    });

  return (
    <TitledSheet
      ref={sheet}
      testID={ids.CONTAINER}
      title={strings('privacy_policy.notice.title')}
      goBack={navigation.goBack}
      footer={
        <>
          <Button isFullWidth testID={ids.ACKNOWLEDGE_BUTTON} onPress={() => acknowledge()}>
            {strings('controls.got_it')}
          </Button>
          <Button
            isFullWidth
            variant="secondary"
            testID={ids.SETTINGS_BUTTON}
            onPress={() => acknowledge(openSettings)}
          >
            {strings('privacy_policy.notice.settings')}
          </Button>
        </>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('privacy_policy.notice.description')}</Text>
    </TitledSheet>
  );
}

import { type BottomSheetRef, Button, Text, TextColor, useTailwind } from '@nembra/design-system';
import { PERPS_GTM_MODAL_DECLINE, PERPS_GTM_MODAL_ENGAGE, PERPS_GTM_WHATS_NEW_MODAL } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { NavigationHolder, type NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useAnalytics } from '~/util/analytics';
import { generateDeviceAnalyticsMetaData } from '~/util/metrics';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { PerpsAnnouncementSelectorsIDs as ids } from '../testIds';

const { HOME_TABS, PERPS, WALLET } = RouteNames;
const { PERPS_GTM_MODAL_SHOWN, TRUE } = StorageKeyNames;

/** Explains what perps are, and opens them. */
export function PerpsGTMModal() {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const sheet = useRef<BottomSheetRef>(null);
  const hasAnswered = useRef(false);
  const report = (action: string) =>
    trackEvent(
      createEventBuilder(KestlyticsEvents.WHATS_NEW_LINK_CLICKED)
        .addProperties({ ...generateDeviceAnalyticsMetaData(), feature: PERPS_GTM_WHATS_NEW_MODAL, action })
        .build(),
    );
  const goHome = () => navigate(HOME_TABS, { screen: WALLET.HOME }, { pop: true });

  const answer = async (isEngaged: boolean) => {
    if (hasAnswered.current) return;
    hasAnswered.current = true;
    if (isEngaged) report(PERPS_GTM_MODAL_ENGAGE);
    await KeyValueStorage.setItem(PERPS_GTM_MODAL_SHOWN, TRUE);
    if (!isEngaged) report(PERPS_GTM_MODAL_DECLINE);
    goHome();
    if (isEngaged) NavigationHolder.navigation?.navigate(PERPS.TUTORIAL, { isFromGTMModal: true });
  };
  return (
    <TitledSheet
      ref={sheet}
      title={strings('perps.announcement.title')}
      // The announcement counts as seen, however it is closed.
      goBack={() => void answer(false)}
      testID={ids.SHEET}
      footer={
        <>
          <Button isFullWidth onPress={() => void answer(true)} testID={ids.ENGAGE}>
            {strings('perps.announcement.engage')}
          </Button>
          <Button
            isFullWidth
            variant="secondary"
            onPress={() => sheet.current?.onCloseBottomSheet()}
            testID={ids.DECLINE}
          >
            {strings('perps.announcement.decline')}
          </Button>
        </>
      }
    >
      <View style={tw('gap-3 pb-4')}>
        <Text>{strings('perps.announcement.text')}</Text>
        <Text color={TextColor.TextAlternative}>{strings('perps.announcement.risk')}</Text>
      </View>
    </TitledSheet>
  );
}

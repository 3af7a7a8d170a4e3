import { Mark, Screen, Text, TextColor, TextVariant, useTailwind, WordMark } from '@nembra/design-system';
import { View } from 'react-native';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { QX_PLAY_STORE_LINK } from '~/constants/urls';
import { KestlyticsEvents } from '~/core/Analytics';
import { useBackButton } from '~/hooks/useBackButton';
import { strings } from '~/locales/i18n';
import { links } from '~/platform/links';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { generateDeviceAnalyticsMetaData } from '~/util/metrics';
import { UpdateNeededSelectorsIDs as ids } from './testIds';

const stay = () => true;

/** Covers the whole app until a newer version is installed. */
export function UpdateNeeded() {
  const tw = useTailwind();
  const { trackEvent, createEventBuilder } = useAnalytics();
  useBackButton(stay);

  function update(): void {
    const properties = { ...generateDeviceAnalyticsMetaData(), link: QX_PLAY_STORE_LINK };
    const event = createEventBuilder(KestlyticsEvents.FORCE_UPGRADE_UPDATE_TO_THE_LATEST_VERSION_CLICKED);
    trackEvent(event.addProperties(properties).build());
    links.open(QX_PLAY_STORE_LINK).catch((error) => AppLogger.log('The store could not be opened', error));
  }

  return (
    <Screen
      testID={ids.CONTAINER}
      footer={<NoticeAction testID={ids.UPDATE_BUTTON} label={strings('update_needed.update')} onPress={update} />}
    >
      <View style={tw('items-center pt-4')}>
        <WordMark size={32} accessibilityLabel="Vornel" />
      </View>
      <View style={tw('grow items-center justify-center gap-4 py-6')}>
        <Mark size={96} />
        <Text variant={TextVariant.HeadingLg} accessibilityRole="header" twClassName="text-center">
          {strings('update_needed.title')}
        </Text>
        <Text color={TextColor.TextAlternative} twClassName="text-center">
          {strings('update_needed.description')}
        </Text>
      </View>
    </Screen>
  );
}

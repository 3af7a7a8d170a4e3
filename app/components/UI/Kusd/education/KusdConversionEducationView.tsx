/*
 * Shows the explanation with two ways out: the primary button reports its press and continues
 * through the shared handler, while the secondary button and the back action report and then go
 * back. The picture is optional and depends on the window height. A local flag shows the primary
 * button as loading until its handler has finished.
 */
import { Button, Screen, Text, TextColor, TextVariant, useIsWindowShort, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { KUSD_CONVERSION_APY } from '~/constants/kusd';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings, type TextKey } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { useAnalytics } from '~/util/analytics';
import { KUSD_EVENTS_CONSTANTS } from '../constants';
import { EARN_TEST_IDS } from '../testIds';
import { EducationPicture } from './EducationPicture';
import { usePrimaryPress } from './usePrimaryPress';

const { BUTTON_TYPES, EVENT_LOCATIONS } = KUSD_EVENTS_CONSTANTS;
const ids = EARN_TEST_IDS.KUSD.CONVERSION_EDUCATION_VIEW;

/** Explains kUSD before the first conversion, and then continues with it. */
export function KusdConversionEducationView() {
  const tw = useTailwind();
  const isWindowShort = useIsWindowShort();
  const { goBack } = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const [isLeaving, setIsLeaving] = useState(false);

  // The text is looked up with the same key as the button label, so the event carries the wording
  // the user saw. The redirect property is added only when a target is given.
  const report = (type: 'PRIMARY' | 'SECONDARY', textKey: TextKey, redirectTarget?: string) =>
    trackEvent(
      createEventBuilder(KestlyticsEvents.KUSD_FULLSCREEN_ANNOUNCEMENT_BUTTON_CLICKED)
        .addProperties({
          location: EVENT_LOCATIONS.CONVERSION_EDUCATION_SCREEN,
          button_type: BUTTON_TYPES[type],
          button_text: strings(textKey),
          ...(redirectTarget && { redirects_to: redirectTarget }),
        })
        .build(),
    );
  const submitGoBackPressedEvent = (redirectTarget?: string) =>
    report('SECONDARY', 'earn.kusd_conversion.education.secondary_button', redirectTarget);
  // The report is handed over as a callback, so the handler decides when the press is recorded.
  const goOn = usePrimaryPress(() => report('PRIMARY', 'earn.kusd_conversion.education.primary_button'));

  // The loading flag is set before the wait and cleared after it, so the button is usable again if
  // the user comes back to this screen while it is still mounted.
  const press = async () => {
    setIsLeaving(true);
    await goOn();
    setIsLeaving(false);
  };
  // Serves both the back action of the screen and the secondary button, so the two produce the
  // same event and cannot be told apart in it. No target is passed, hence the event has no
  // redirect property. The report comes first, while the screen is still open.
  const leave = () => {
    submitGoBackPressedEvent();
    goBack();
  };
  // The labels below use the same text keys as the reports above; changing one alone would make
  // the events name a text that is not on the button.
  return (
    <Screen
      testID={ids.CONTAINER}
      onBack={leave}
      footer={
        <View style={tw('gap-3')}>
          <Button size="lg" isFullWidth isLoading={isLeaving} onPress={() => void press()} testID={ids.PRIMARY_BUTTON}>
            {strings('earn.kusd_conversion.education.primary_button')}
          </Button>
          <Button size="lg" isFullWidth variant="tertiary" onPress={leave} testID={ids.SECONDARY_BUTTON}>
            {strings('earn.kusd_conversion.education.secondary_button')}
          </Button>
        </View>
      }
    >
      {/* Hidden on short phones, to leave space for the text. */}
      {isWindowShort ? null : <EducationPicture testID={ids.BACKGROUND_IMAGE} />}
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header" twClassName="pt-8">
        {strings('earn.kusd_conversion.education.title')}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="pt-3">
        {strings('earn.kusd_conversion.education.description', { percentage: KUSD_CONVERSION_APY })}
      </Text>
    </Screen>
  );
}

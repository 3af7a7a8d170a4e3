import {
  type BottomSheetRef,
  Button,
  ButtonRow,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { BulletPoint } from '~/component-library/components/Texts/BulletPoint';
import { HelpLinks } from '~/constants/urls';
import { KestlyticsEvents } from '~/core/Analytics';
import { setMarketingConsent } from '~/core/MarketingConsent';
import { strings } from '~/locales/i18n';
import { useAnalytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { UserProfileProperty } from '~/util/metrics';
import { openHelpLink } from '~/util/openHelpLink';
import { ExperienceEnhancerBottomSheetSelectorsIDs as ids } from './testIds';

const BULLETS = [
  ['bullet1', ids.BULLET_1],
  ['bullet2', ids.BULLET_2],
  ['bullet3', ids.BULLET_3],
] as const;

/** Asks whether usage data may also be used for marketing. It asks once; closing the sheet means no. */
export function ExperienceEnhancerModal() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { identify, trackEvent, createEventBuilder } = useAnalytics();
  const sheet = useRef<BottomSheetRef>(null);
  const isAnswered = useRef(false);

  function answer(isGiven: boolean): void {
    if (isAnswered.current) return;
    isAnswered.current = true;
    setMarketingConsent(isGiven).catch((error) => AppLogger.error(error, 'The choice about news could not be sent'));
    sheet.current?.onCloseBottomSheet();
    const trait = { [UserProfileProperty.HAS_MARKETING_CONSENT]: isGiven };
    identify(trait);
    const properties = { ...trait, updated_after_onboarding: true, location: 'marketing_consent_modal' };
    trackEvent(createEventBuilder(KestlyticsEvents.ANALYTICS_PREFERENCE_SELECTED).addProperties(properties).build());
  }

  return (
    <TitledSheet
      ref={sheet}
      testID={ids.BOTTOM_SHEET}
      title={strings('experience_enhancer_modal.title')}
      titleProps={{ testID: ids.TITLE }}
      scrollTestID={ids.CONTENT}
      goBack={() => {
        answer(false);
        goBack();
      }}
      footer={
        <View testID={ids.FOOTER}>
          <ButtonRow>
            <Button isFullWidth variant="secondary" testID={ids.CANCEL_BUTTON} onPress={() => answer(false)}>
              {strings('experience_enhancer_modal.cancel')}
            </Button>
            <Button isFullWidth testID={ids.ACCEPT_BUTTON} onPress={() => answer(true)}>
              {strings('experience_enhancer_modal.accept')}
            </Button>
          </ButtonRow>
        </View>
      }
    >
      <View style={tw('gap-3')}>
        <Text color={TextColor.TextAlternative}>{strings('experience_enhancer_modal.paragraph1')}</Text>
        {BULLETS.map(([name, testID]) => (
          <BulletPoint key={name} testID={testID}>
            {strings(`experience_enhancer_modal.${name}`)}
          </BulletPoint>
        ))}
        <Text testID={ids.PARAGRAPH_2} variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('experience_enhancer_modal.paragraph2')}
        </Text>
        <TextButton
          testID={ids.LINK_BUTTON}
          twClassName="self-start"
          onPress={() => openHelpLink(HelpLinks.USAGE_DATA)}
        >
          {strings('experience_enhancer_modal.link')}
        </TextButton>
      </View>
    </TitledSheet>
  );
}

import {
  FontWeight,
  Screen,
  SectionDivider,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { strings, type TextKey } from '~/locales/i18n';
import {
  COMPONENT_NAMES,
  MONEY_BUTTON_INTENTS,
  MONEY_BUTTON_TYPES,
  MONEY_URLS,
  SCREEN_NAMES,
  useMoneyAnalytics,
} from '../analytics';
import { openInAppBrowser } from '../openInAppBrowser';
import { MoneyHowItWorksViewTestIds as ids } from '../testIds';

const QUESTIONS: [question: TextKey, answer: TextKey][] = [
  ['money.how_it_works_page.faq_q1', 'money.how_it_works_page.faq_a1'],
  ['money.how_it_works_page.faq_q2', 'money.how_it_works_page.faq_a2'],
  ['money.how_it_works_page.faq_q3', 'money.how_it_works_page.faq_a3'],
  ['money.how_it_works_page.faq_q4', 'money.how_it_works_page.faq_a4'],
  ['money.how_it_works_page.faq_q5', 'money.how_it_works_page.faq_a5'],
];
/** This answer contains a link to the card's fees. */
const FEES = 'money.how_it_works_page.faq_a4';
const FEES_LINK = 'money.how_it_works_page.faq_a4_link';

/** Explains the money account in questions and answers. */
export function MoneyHowItWorksView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { trackButtonClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.MONEY_HOW_IT_WORKS });
  const showFees = () => {
    trackButtonClicked({
      button_type: MONEY_BUTTON_TYPES.TEXT,
      button_intent: MONEY_BUTTON_INTENTS.CARD_FEES,
      component_name: COMPONENT_NAMES.FAQ_ITEM,
      label_key: FEES_LINK,
      redirect_target: MONEY_URLS.CARD_FEES,
    });
    openInAppBrowser(MONEY_URLS.CARD_FEES);
  };
  return (
    <Screen
      title={
        <Text fontWeight={FontWeight.Bold} accessibilityRole="header" testID={ids.TITLE}>
          {strings('money.how_it_works_page.title')}
        </Text>
      }
      onBack={goBack}
      backButtonProps={{ testID: ids.BACK_BUTTON }}
      scrollTestID={ids.SCROLL_VIEW}
      testID={ids.CONTAINER}
    >
      <View style={tw('gap-3')}>
        <Text variant={TextVariant.PageHeading} accessibilityRole="header" testID={ids.SECTION_TITLE}>
          {strings('money.how_it_works_page.section')}
        </Text>
        <Text color={TextColor.TextAlternative} testID={ids.DESCRIPTION_1}>
          {strings('money.how_it_works_page.description_1')}
        </Text>
        <Text color={TextColor.TextAlternative} testID={ids.DESCRIPTION_2}>
          {strings('money.how_it_works_page.description_2')}
        </Text>
        <Text color={TextColor.TextAlternative} testID={ids.DESCRIPTION_3}>
          {strings('money.how_it_works_page.description_3')}
        </Text>
      </View>
      <SectionDivider twClassName="my-8" />
      <Text variant={TextVariant.SectionHeading} accessibilityRole="header" testID={ids.FAQ_TITLE}>
        {strings('money.how_it_works_page.faq')}
      </Text>
      {QUESTIONS.map(([question, answer], index) => (
        <View key={question} style={tw('gap-1 pt-5')} testID={ids.FAQ_ITEM(index)}>
          <Text fontWeight="medium">{strings(question)}</Text>
          <Text color={TextColor.TextAlternative}>{strings(answer)}</Text>
          {answer === FEES ? (
            <TextButton onPress={showFees} twClassName="min-h-11 self-start" testID={ids.FAQ_LINK}>
              {strings(FEES_LINK)}
            </TextButton>
          ) : null}
        </View>
      ))}
      <SectionDivider twClassName="my-8" />
      <Text fontWeight="medium" testID={ids.DISCLOSURES_TITLE}>
        {strings('money.how_it_works_page.disclosures')}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="pt-1" testID={ids.DISCLOSURES_BODY}>
        {strings('money.how_it_works_page.disclosures_text')}
      </Text>
    </Screen>
  );
}

import { Box, FontWeight, Screen, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { useState } from 'react';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { trackOnboardingStep } from '../tracking/trackOnboarding';
import { InterestSelectionIndicator } from './InterestSelectionIndicator';
import { OtherBottomSheet } from './OtherBottomSheet';
import { QuestionActions } from './QuestionActions';
import { OnboardingInterestQuestionnaireTestIds as IDs } from './testIds';

const OTHER = 'other';

// Reports depend on the ids: never change them.
const OPTIONS = [
  { id: 'buy_and_hold', emoji: '💰', labelKey: 'onboarding_questions.buy_and_hold' },
  { id: 'trade', emoji: '📈', labelKey: 'onboarding_questions.trade' },
  { id: 'earn', emoji: '🌱', labelKey: 'onboarding_questions.earn' },
  { id: 'send', emoji: '💸', labelKey: 'onboarding_questions.send' },
  { id: 'collect', emoji: '🖼️', labelKey: 'onboarding_questions.collect' },
  { id: 'dapps', emoji: '🧩', labelKey: 'onboarding_questions.dapps' },
  { id: OTHER, emoji: '✏️', labelKey: 'onboarding_questions.other' },
] as const;

type QuestionProps = { accountType?: string; onSubmitted: () => void };

export function InterestQuestionnaire({ accountType, onSubmitted }: QuestionProps) {
  const tw = useTailwind();
  const [selected, setSelected] = useState<string[]>([]);
  const [otherText, setOtherText] = useState('');
  const [isTyping, setIsTyping] = useState(false);

  function toggle(id: string): void {
    const isSelected = selected.includes(id);
    setSelected(isSelected ? selected.filter((one) => one !== id) : [...selected, id]);
    if (id !== OTHER) return;
    setOtherText('');
    setIsTyping(!isSelected);
  }

  function submit(selectedInterests: string[]): void {
    trackOnboardingStep(KestlyticsEvents.ONBOARDING_QUESTION_SUBMITTED, {
      question_type: 'interest',
      selected_interests: selectedInterests,
      ...(otherText && selectedInterests.includes(OTHER) && { other_text: otherText }),
      item_count: selectedInterests.length,
      skipped: selectedInterests.length === 0,
      ...(accountType && { account_type: accountType }),
    });
    onSubmitted();
  }

  return (
    <>
      <Screen
        testID={IDs.SCREEN}
        footer={
          <QuestionActions
            isAnswered={selected.length > 0}
            onContinue={() => submit(selected)}
            onSkip={() => submit([])}
            testIDs={IDs}
          />
        }
      >
        <PageTitle
          title={strings('onboarding_questions.interest_title')}
          description={strings('onboarding_questions.interest_description')}
        />
        <Box twClassName="gap-3 pb-6">
          {OPTIONS.map(({ id, emoji, labelKey }) => {
            const isSelected = selected.includes(id);
            return (
              <Touchable
                key={id}
                accessibilityRole="checkbox"
                accessibilityLabel={strings(labelKey)}
                aria-checked={isSelected}
                onPress={() => toggle(id)}
                testID={IDs.OPTION_PREFIX + id}
                style={tw(
                  'min-h-14 flex-row items-center gap-3 rounded-full border px-5 py-2',
                  isSelected ? 'border-default bg-section' : 'border-muted',
                )}
              >
                <Text
                  variant={TextVariant.HeadingMd}
                  twClassName="w-7 text-center"
                  testID={IDs.OPTION_ICON_PREFIX + id}
                  aria-hidden
                >
                  {emoji}
                </Text>
                <Box twClassName="flex-1">
                  <Text fontWeight={FontWeight.Medium}>{strings(labelKey)}</Text>
                  {id === OTHER && otherText ? (
                    <Text
                      variant={TextVariant.BodySm}
                      color={TextColor.TextAlternative}
                      numberOfLines={1}
                      testID={IDs.OTHER_TEXT}
                    >
                      {otherText}
                    </Text>
                  ) : null}
                </Box>
                <InterestSelectionIndicator isSelected={isSelected} />
              </Touchable>
            );
          })}
        </Box>
      </Screen>
      {isTyping ? (
        <OtherBottomSheet
          onDone={(text) => {
            setOtherText(text);
            setIsTyping(false);
          }}
        />
      ) : null}
    </>
  );
}

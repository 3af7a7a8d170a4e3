import {
  Box,
  FontWeight,
  ProgressRuler,
  Screen,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useState } from 'react';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { trackOnboardingStep } from '../tracking/trackOnboarding';
import { QuestionActions } from './QuestionActions';
import { OnboardingCryptoExperienceQuestionnaireTestIds as IDs } from './testIds';

// Ordered by experience. Reports depend on these values: never change them.
const LEVELS = ['new', 'some', 'experienced'] as const;

export function CryptoExperienceQuestionnaire(props: { accountType?: string; onSubmitted: () => void }) {
  const { accountType, onSubmitted } = props;
  const tw = useTailwind();
  const [level, setLevel] = useState<(typeof LEVELS)[number]>();

  function submit(experience: string | undefined): void {
    trackOnboardingStep(KestlyticsEvents.ONBOARDING_QUESTION_SUBMITTED, {
      question_type: 'crypto_experience',
      ...(experience && { crypto_experience: experience }),
      skipped: experience === undefined,
      ...(accountType && { account_type: accountType }),
    });
    onSubmitted();
  }

  return (
    <Screen
      testID={IDs.SCREEN}
      footer={
        <QuestionActions
          isAnswered={level !== undefined}
          onContinue={() => submit(level)}
          onSkip={() => submit(undefined)}
          testIDs={IDs}
        />
      }
    >
      <PageTitle title={strings('onboarding_questions.experience_title')} />
      <Box accessibilityRole="radiogroup" twClassName="gap-3">
        {LEVELS.map((one, index) => (
          <Touchable
            key={one}
            accessibilityRole="radio"
            accessibilityLabel={strings(`onboarding_questions.${one}`)}
            aria-checked={one === level}
            onPress={() => setLevel(one)}
            testID={IDs.OPTION_PREFIX + one}
            style={tw(
              'flex-row items-center gap-4 rounded-2xl border px-5 py-4',
              one === level ? 'border-default bg-section' : 'border-muted',
            )}
          >
            <Box twClassName="flex-1">
              <Text fontWeight={FontWeight.Medium}>{strings(`onboarding_questions.${one}`)}</Text>
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {strings(`onboarding_questions.${one}_description`)}
              </Text>
            </Box>
            <Box twClassName="w-16" testID={IDs.SKILL_BAR_PREFIX + one} aria-hidden>
              <ProgressRuler
                progress={(index + 1) / LEVELS.length}
                size="sm"
                fields={LEVELS.length}
                ticksPerField={4}
                accessibilityLabel={strings(`onboarding_questions.${one}`)}
              />
            </Box>
          </Touchable>
        ))}
      </Box>
    </Screen>
  );
}

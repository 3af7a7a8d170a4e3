import { ButtonVariant } from '@nembra/design-system';
import { NoticeAction } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';

type QuestionActionsProps = {
  isAnswered: boolean;
  onContinue: () => void;
  onSkip: () => void;
  testIDs: { CONTINUE_BUTTON: string; SKIP_BUTTON?: string };
};

/** The buttons below every question. Each question can be skipped. */
export function QuestionActions({ isAnswered, onContinue, onSkip, testIDs }: QuestionActionsProps) {
  return (
    <>
      <NoticeAction
        label={strings('onboarding_questions.continue')}
        isDisabled={!isAnswered}
        onPress={onContinue}
        testID={testIDs.CONTINUE_BUTTON}
      />
      <NoticeAction
        label={strings('onboarding_questions.skip')}
        variant={ButtonVariant.Tertiary}
        onPress={onSkip}
        testID={testIDs.SKIP_BUTTON}
      />
    </>
  );
}

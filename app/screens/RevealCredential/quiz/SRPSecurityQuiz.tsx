import { AvatarIcon, AvatarIconSeverity, ButtonVariant, TextColor } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import {
  SrpSecurityQuestionOneSelectorsIDs,
  SrpSecurityQuestionOneSelectorsText,
  SrpSecurityQuestionTwoSelectorsIDs,
  SrpSecurityQuestionTwoSelectorsText,
} from '../testIds';
import { QuizContent } from './QuizContent';
import { type Quiz, QuizStage } from './useSRPQuiz';

const QUESTIONS = [
  {
    name: 'one',
    // The right answer changes its position, so that pressing the same spot twice does not pass.
    answers: ['wrong', 'right'],
    stages: {
      asked: QuizStage.questionOne,
      right: QuizStage.rightAnswerQuestionOne,
      wrong: QuizStage.wrongAnswerQuestionOne,
    },
    textIDs: SrpSecurityQuestionOneSelectorsText,
    buttonIDs: SrpSecurityQuestionOneSelectorsIDs,
  },
  {
    name: 'two',
    answers: ['right', 'wrong'],
    stages: {
      asked: QuizStage.questionTwo,
      right: QuizStage.rightAnswerQuestionTwo,
      wrong: QuizStage.wrongAnswerQuestionTwo,
    },
    textIDs: SrpSecurityQuestionTwoSelectorsText,
    buttonIDs: SrpSecurityQuestionTwoSelectorsIDs,
  },
] as const;

export type SRPSecurityQuizProps = { quiz: Quiz; onComplete: () => void; dismiss: () => void };

/** A question, or the response to its answer. */
export function SRPSecurityQuiz({ quiz: { stage, goTo }, onComplete, dismiss }: SRPSecurityQuizProps) {
  const index = QUESTIONS.findIndex(({ stages }) => Object.values<QuizStage>(stages).includes(stage));
  const question = QUESTIONS[index];
  if (!question) return null;
  const { name, answers, stages, textIDs, buttonIDs } = question;
  const header = `${index + 1} ${strings('srp_security_quiz.of')} ${QUESTIONS.length}`;

  if (stage === stages.asked) {
    return (
      <QuizContent
        header={header}
        title={{ content: strings(`srp_security_quiz.question_${name}.question`), testID: textIDs.QUESTION }}
        buttons={answers.map((answer) => ({
          label: strings(`srp_security_quiz.question_${name}.${answer}_answer`),
          onPress: () => goTo(stages[answer]),
          variant: ButtonVariant.Secondary,
          testID: answer === 'right' ? buttonIDs.RIGHT_ANSWER : buttonIDs.WRONG_ANSWER,
        }))}
        dismiss={dismiss}
      />
    );
  }

  const isRight = stage === stages.right;
  const answer = isRight ? 'right' : 'wrong';
  const next = isRight ? QUESTIONS[index + 1] : question;
  return (
    <QuizContent
      header={header}
      icon={
        <AvatarIcon
          size="xl"
          iconName={isRight ? 'Check' : 'Close'}
          severity={isRight ? AvatarIconSeverity.Success : AvatarIconSeverity.Danger}
        />
      }
      title={{
        content: strings(`srp_security_quiz.question_${name}.${answer}_answer_title`),
        color: isRight ? TextColor.SuccessDefault : TextColor.ErrorDefault,
        testID: isRight ? textIDs.RIGHT_ANSWER_RESPONSE_TITLE : textIDs.WRONG_ANSWER_RESPONSE_TITLE,
      }}
      content={strings(`srp_security_quiz.question_${name}.${answer}_answer_description`)}
      buttons={[
        {
          label: strings(isRight ? 'srp_security_quiz.continue' : 'srp_security_quiz.try_again'),
          onPress: next ? () => goTo(next.stages.asked) : onComplete,
          variant: ButtonVariant.Primary,
          testID: isRight ? buttonIDs.RIGHT_CONTINUE : buttonIDs.WRONG_ANSWER_TRY_AGAIN_BUTTON,
        },
      ]}
      dismiss={dismiss}
    />
  );
}

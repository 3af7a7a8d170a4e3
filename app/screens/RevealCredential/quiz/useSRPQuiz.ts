import { useEffect, useState } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { useAnalytics } from '~/util/analytics';

export const QuizStage = {
  introduction: 'introduction',
  questionOne: 'question-one',
  wrongAnswerQuestionOne: 'wrong-answer-question-one',
  rightAnswerQuestionOne: 'right-answer-question-one',
  questionTwo: 'question-two',
  wrongAnswerQuestionTwo: 'wrong-answer-question-two',
  rightAnswerQuestionTwo: 'right-answer-question-two',
} as const;
export type QuizStage = (typeof QuizStage)[keyof typeof QuizStage];

const EVENT_BY_STAGE = {
  [QuizStage.introduction]: KestlyticsEvents.SRP_REVEAL_QUIZ_PROMPT_SEEN,
  [QuizStage.questionOne]: KestlyticsEvents.SRP_REVEAL_FIRST_QUESTION_SEEN,
  [QuizStage.wrongAnswerQuestionOne]: KestlyticsEvents.SRP_REVEAL_FIRST_QUESTION_WRONG_ANSWER,
  [QuizStage.rightAnswerQuestionOne]: KestlyticsEvents.SRP_REVEAL_FIRST_QUESTION_RIGHT_ASNWER,
  [QuizStage.questionTwo]: KestlyticsEvents.SRP_REVEAL_SECOND_QUESTION_SEEN,
  [QuizStage.wrongAnswerQuestionTwo]: KestlyticsEvents.SRP_REVEAL_SECOND_QUESTION_WRONG_ANSWER,
  [QuizStage.rightAnswerQuestionTwo]: KestlyticsEvents.SRP_REVEAL_SECOND_QUESTION_RIGHT_ASNWER,
};

/** The current step of the quiz. Each step is tracked whenever it is shown. */
export function useSRPQuiz() {
  const { trackEvent, createEventBuilder } = useAnalytics();
  const [stage, goTo] = useState<QuizStage>(QuizStage.introduction);

  useEffect(() => {
    trackEvent(createEventBuilder(EVENT_BY_STAGE[stage]).build());
  }, [stage, trackEvent, createEventBuilder]);

  const start = () => {
    trackEvent(createEventBuilder(KestlyticsEvents.SRP_REVEAL_START_CTA_SELECTED).build());
    goTo(QuizStage.questionOne);
  };
  return { stage, start, goTo };
}

export type Quiz = ReturnType<typeof useSRPQuiz>;

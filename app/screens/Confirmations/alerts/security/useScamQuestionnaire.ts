/*
 * Holds the state and the analytics of the scam questionnaire. An answer is first only selected;
 * `next` saves it and moves on, and after the last question the saved answers decide between a
 * clean pass and the warning. The step may therefore equal the number of questions, where
 * `question` is undefined and the caller shows the warning and reports the outcome through
 * `complete`.
 */
import { useEffect, useState } from 'react';
import { KestlyticsEvents } from '~/core/Analytics';
import { useAnalytics } from '~/util/analytics';

/** Typical behaviour of scammers. */
const QUESTIONS = [{ id: 'told' }, { id: 'promised' }, { id: 'hurried' }] as const;
export const TOTAL_QUESTIONS = QUESTIONS.length;

export type QuestionId = (typeof QUESTIONS)[number]['id'];
export type Answer = 'yes' | 'no';
export type Answers = Partial<Record<QuestionId, Answer>>;

export const PRODUCT_SAFETY_EVENTS = {
  SCAM_QUESTIONNAIRE_VIEWED: KestlyticsEvents.SCAM_QUESTIONNAIRE_VIEWED,
  SCAM_QUESTIONNAIRE_COMPLETED: KestlyticsEvents.SCAM_QUESTIONNAIRE_COMPLETED,
  SCAM_QUESTIONNAIRE_SUPPORT_CONTACTED: KestlyticsEvents.SCAM_QUESTIONNAIRE_SUPPORT_CONTACTED,
};

/** Each "yes" is a sign of a scam. */
export const getRedFlagCount = (answers: Answers) => Object.values(answers).filter((answer) => answer === 'yes').length;

/** Steps through the questions. Red flags lead to the warning, which is the step after the last question. */
export function useScamQuestionnaire(onCleanPass: () => void) {
  const { trackViewed, trackCompleted, trackSupportContacted } = useScamQuestionnaireMetrics();
  const [answers, setAnswers] = useState<Answers>({});
  const [step, setStep] = useState(0);
  // The choice on screen. It enters `answers` only through `next`, so going back without pressing
  // it drops the choice.
  const [selected, select] = useState<Answer>();
  const question = QUESTIONS[step];
  useEffect(trackViewed, [trackViewed]);

  // `next` passes the new answers in, because `answers` in this closure still lacks the one just
  // given. A question visited before gets its saved answer back; the warning has none.
  function goTo(next: number, given = answers): void {
    const following = QUESTIONS[next];
    setStep(next);
    select(following && given[following.id]);
  }

  return {
    question,
    step,
    selected,
    select,
    next() {
      if (!question || !selected) return;
      const given = { ...answers, [question.id]: selected };
      setAnswers(given);
      // A "yes" does not end the questions early. With three questions, steps 0 and 1 always move
      // on; at step 2 a single "yes" among the three leads to step 3, the warning, and none ends
      // in a clean pass.
      if (step < TOTAL_QUESTIONS - 1 || getRedFlagCount(given) > 0) {
        goTo(step + 1, given);
        return;
      }
      trackCompleted('clean', given);
      onCleanPass();
    },
    back: step > 0 ? () => goTo(step - 1) : undefined,
    /** Called from the warning, where the user either stops or continues anyway. */
    complete: (status: 'stopped' | 'continued') => trackCompleted(status, answers),
    trackSupportContacted,
  };
}

function useScamQuestionnaireMetrics() {
  const { trackEvent, createEventBuilder } = useAnalytics();
  // The initialiser runs once per mount, so these functions keep their identity and the effect
  // that tracks the view does not fire again on each render.
  const [metrics] = useState(() => {
    const track = (name: keyof typeof PRODUCT_SAFETY_EVENTS, properties = {}) =>
      trackEvent(createEventBuilder(PRODUCT_SAFETY_EVENTS[name]).addProperties(properties).build());
    return {
      trackViewed: () => track('SCAM_QUESTIONNAIRE_VIEWED'),
      // The answers are spread next to the status, one property per question id, such as status
      // "stopped" with told "yes".
      trackCompleted: (status: 'clean' | 'stopped' | 'continued', answers: Answers) =>
        track('SCAM_QUESTIONNAIRE_COMPLETED', { status, ...answers }),
      trackSupportContacted: () => track('SCAM_QUESTIONNAIRE_SUPPORT_CONTACTED'),
    };
  });
  return metrics;
}

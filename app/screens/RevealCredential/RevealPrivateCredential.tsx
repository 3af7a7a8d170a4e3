import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails, goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { CredentialView } from './CredentialView';
import { SRPQuiz } from './quiz/SRPQuiz';
import { QuizStage, useSRPQuiz } from './quiz/useSRPQuiz';

export const createRevealCredentialNavDetails = createNavigationDetails(RouteNames.SETTINGS.REVEAL_PRIVATE_CREDENTIAL);

export const RevealSrpStage = {
  Introduction: 'introduction',
  Quiz: 'quiz',
  ActionViewScreen: 'actionViewScreen',
} as const;
export type RevealSrpStage = (typeof RevealSrpStage)[keyof typeof RevealSrpStage];

/** Shows a recovery phrase behind the quiz and the password: that of `keyringId`, or the wallet's first. */
export function RevealPrivateCredential() {
  const navigation = useNavigation();
  const { keyringId } = useParams<{ keyringId?: string }>();
  const quiz = useSRPQuiz();
  const [isPassed, setIsPassed] = useState(false);
  const leave = () => goBackIfFocused(navigation);

  return getStage(quiz.stage, isPassed) === RevealSrpStage.ActionViewScreen ? (
    <CredentialView key={keyringId} keyringId={keyringId} onLeave={leave} />
  ) : (
    <SRPQuiz quiz={quiz} onComplete={() => setIsPassed(true)} dismiss={leave} />
  );
}

function getStage(quizStage: QuizStage, isPassed: boolean): RevealSrpStage {
  if (isPassed) return RevealSrpStage.ActionViewScreen;
  return quizStage === QuizStage.introduction ? RevealSrpStage.Introduction : RevealSrpStage.Quiz;
}

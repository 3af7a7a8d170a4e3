import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { ForgetWhenLeft } from '~/components/UI/RecoveryPhrase';
import { RouteNames } from '~/navigation/routes';
import { selectMultichainWallets } from '~/selectors/accountTreeController';
import { createNavigationDetails, goBackIfFocused, useParams } from '~/util/navigation/navUtils';
import { CredentialView } from './CredentialView';
import { SRPQuiz } from './quiz/SRPQuiz';
import { QuizStage, useSRPQuiz } from './quiz/useSRPQuiz';
import { SelectSRPBottomSheet } from './SelectSRPBottomSheet';

export const createRevealCredentialNavDetails = createNavigationDetails(RouteNames.SETTINGS.REVEAL_PRIVATE_CREDENTIAL);

export const RevealSrpStage = {
  Introduction: 'introduction',
  Quiz: 'quiz',
  ActionViewScreen: 'actionViewScreen',
} as const;
export type RevealSrpStage = (typeof RevealSrpStage)[keyof typeof RevealSrpStage];

/** Shows a recovery phrase after the quiz and the password: that of `keyringId`, or the one that the user picks. */
export function RevealPrivateCredential() {
  const navigation = useNavigation();
  const params = useParams<{ keyringId?: string }>();
  const [pickedId, setPickedId] = useState<string>();
  const keyringId = params.keyringId ?? pickedId;
  const wallets = useSelector(selectMultichainWallets);
  const quiz = useSRPQuiz();
  const [isPassed, setIsPassed] = useState(false);
  const leave = () => goBackIfFocused(navigation);

  // A user who mistakes one phrase for the backup of all would lose the other wallets along with the phone.
  const hasSeveral = wallets.length > 1;
  if (hasSeveral && !keyringId) {
    return <SelectSRPBottomSheet onKeyringSelect={setPickedId} goBack={leave} />;
  }
  const wallet = hasSeveral ? wallets.find(({ metadata }) => metadata.entropy?.id === keyringId) : undefined;

  return getStage(quiz.stage, isPassed) === RevealSrpStage.ActionViewScreen ? (
    <ForgetWhenLeft>
      <CredentialView key={keyringId} keyringId={keyringId} walletName={wallet?.metadata.name} onLeave={leave} />
    </ForgetWhenLeft>
  ) : (
    <SRPQuiz quiz={quiz} onComplete={() => setIsPassed(true)} dismiss={leave} />
  );
}

function getStage(quizStage: QuizStage, isPassed: boolean): RevealSrpStage {
  if (isPassed) return RevealSrpStage.ActionViewScreen;
  return quizStage === QuizStage.introduction ? RevealSrpStage.Introduction : RevealSrpStage.Quiz;
}

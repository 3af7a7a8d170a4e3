import { useState } from 'react';
import { useBackButton } from '~/hooks/useBackButton';
import { useParams } from '~/util/navigation/navUtils';
import { CryptoExperienceQuestionnaire } from './CryptoExperienceQuestionnaire';
import { InterestQuestionnaire } from './InterestQuestionnaire';

type Params = { onComplete: () => void; accountType?: string };

const stay = () => true;

/** Asks new users about their interests, then about their experience. Both questions can be skipped. */
export function OnboardingQuestionnaires() {
  const { onComplete, accountType } = useParams<Params>();
  const [isInterestKnown, setIsInterestKnown] = useState(false);
  useBackButton(stay);
  return isInterestKnown ? (
    <CryptoExperienceQuestionnaire accountType={accountType} onSubmitted={onComplete} />
  ) : (
    <InterestQuestionnaire accountType={accountType} onSubmitted={() => setIsInterestKnown(true)} />
  );
}

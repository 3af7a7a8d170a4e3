import type { ConfirmSendAnswer } from '@nembra/keyring-records';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';

/** Runs what the Moxel confirms with the user, once at a time, and leaves the amount when it is done. */
export function useTrxReview() {
  const { goBack } = useNavigation();
  const [isReviewing, setIsReviewing] = useState(false);
  const [fault, setFault] = useState<string>();
  const isRunning = useRef(false);
  const review = async (run: () => Promise<ConfirmSendAnswer>) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsReviewing(true);
    setFault(undefined);
    try {
      const answer = await run();
      if (answer.status === 'submitted') goBack();
      else if (answer.status === 'refused') setFault(answer.errors.map(({ message }) => message).join(' '));
    } catch (error) {
      AppLogger.error(error, 'The stake of TRX could not be changed');
      setFault(strings('stake.failed'));
    } finally {
      isRunning.current = false;
      setIsReviewing(false);
    }
  };
  return { review, isReviewing, fault };
}

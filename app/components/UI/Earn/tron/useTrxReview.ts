import type { ConfirmSendAnswer } from '@nembra/keyring-records';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { goBackIfFocused } from '~/util/navigation/navUtils';

/** Runs a request that the Moxel confirms with the user, one at a time, and closes the amount screen after success. */
export function useTrxReview() {
  const navigation = useNavigation();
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
      // A stake waits for its block before the vote. The user may have left the screen meanwhile.
      if (answer.status === 'submitted') goBackIfFocused(navigation);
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

import { useRef, useState } from 'react';
import { getErrorMessage } from '../rules/issuerErrors';

/** Runs the work of one step at a time. A failure is shown, and the user's input stays. */
export function useStepWork() {
  const isAtWork = useRef(false);
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<string>();
  async function run(work: () => Promise<void>): Promise<void> {
    if (isAtWork.current) return;
    isAtWork.current = true;
    setIsBusy(true);
    setError(undefined);
    try {
      await work();
    } catch (failure) {
      setError(getErrorMessage(failure));
    } finally {
      isAtWork.current = false;
      setIsBusy(false);
    }
  }
  return { run, isBusy, error, setError };
}

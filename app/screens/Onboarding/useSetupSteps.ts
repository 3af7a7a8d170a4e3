import { useNavigation } from '@react-navigation/native';
import { useCallback, useRef, useState } from 'react';
import { useBackButton } from '~/hooks/useBackButton';

/**
 * For a screen with two steps that creates a wallet: Back returns to the first step, and does nothing during the
 * creation.
 */
export function useSetupSteps({ initialStep = 0 }: { initialStep?: number } = {}) {
  const navigation = useNavigation();
  const [hasGoneOn, setHasGoneOn] = useState(false);
  // `initialStep` may change while the screen is open.
  const isSecondStep = hasGoneOn || initialStep > 0;
  const [isBusy, setIsBusy] = useState(false);
  // A second press may arrive before the button is drawn as busy.
  const isRunning = useRef(false);

  const goBack = useCallback(() => {
    if (isRunning.current) return true;
    if (isSecondStep && initialStep === 0) setHasGoneOn(false);
    else navigation.goBack();
    return true;
  }, [isSecondStep, initialStep, navigation]);
  useBackButton(goBack);

  async function runOnce(work: () => Promise<void>): Promise<void> {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsBusy(true);
    try {
      await work();
    } finally {
      isRunning.current = false;
      setIsBusy(false);
    }
  }

  return { isSecondStep, goOn: () => setHasGoneOn(true), goBack, isBusy, runOnce };
}

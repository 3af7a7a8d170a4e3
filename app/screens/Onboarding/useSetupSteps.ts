import { useNavigation } from '@react-navigation/native';
import { useCallback, useRef, useState } from 'react';
import { useBackButton } from '~/hooks/useBackButton';

/** For a screen of two steps that ends in making a wallet: Back leads to the first step, and nowhere meanwhile. */
export function useSetupSteps({ initialStep = 0 }: { initialStep?: number } = {}) {
  const navigation = useNavigation();
  const [hasGoneOn, setHasGoneOn] = useState(false);
  // It may be told so while it is open.
  const isSecondStep = hasGoneOn || initialStep > 0;
  const [isBusy, setIsBusy] = useState(false);
  // Two presses may arrive before the button is drawn busy.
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

import { useRef, useState } from 'react';
import { strings } from '~/locales/i18n';
import { type RampNavigation, useRampNavigation } from '../flowNavigation';
import { useHeadlessSessionDismissal } from '../headless/navigation';
import { reportRampsError } from '../reportRampsError';
import { resumeNativePurchase } from './continueWithNativeProvider';
import { failHeadlessPurchase } from './failHeadlessPurchase';
import type { NativePurchase } from './types';

/** What every screen of the native provider does with its work, and with a failure. */
export function useNativeStep(headlessSessionId: string | undefined): {
  navigation: RampNavigation;
  isBusy: boolean;
  error: string | undefined;
  setError(error: string | undefined): void;
  /** Runs one piece of work at a time. A failure is shown, and what was typed stays. */
  run(work: () => Promise<void>, describe?: (error: unknown) => string | undefined): Promise<void>;
  /** Goes on with the purchase. For another feature's purchase a failure is its end. */
  resume(purchase: NativePurchase): Promise<void>;
} {
  const navigation = useRampNavigation();
  const [isBusy, setIsBusy] = useState(false);
  const isAtWork = useRef(false);
  const [error, setError] = useState<string>();
  useHeadlessSessionDismissal(headlessSessionId);

  async function run(work: () => Promise<void>, describe?: (error: unknown) => string | undefined): Promise<void> {
    if (isAtWork.current) return;
    isAtWork.current = true;
    setError(undefined);
    setIsBusy(true);
    try {
      await work();
    } catch (failure) {
      const context = { message: 'A step with the native provider failed' };
      const text = reportRampsError(failure, context, strings('deposit.buildQuote.unexpectedError'));
      setError(describe?.(failure) ?? text);
    } finally {
      isAtWork.current = false;
      setIsBusy(false);
    }
  }

  async function resume(purchase: NativePurchase): Promise<void> {
    try {
      await resumeNativePurchase(purchase, navigation);
    } catch (failure) {
      if (!purchase.headlessSessionId) throw failure;
      failHeadlessPurchase(purchase.headlessSessionId, failure, navigation);
    }
  }

  return { navigation, isBusy, error, setError, run, resume };
}

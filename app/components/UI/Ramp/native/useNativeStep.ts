/*
 * Gives a screen one place to run its requests, with a busy flag and an error text that it can
 * show. A screen can pass work that calls resume to run: an ordinary purchase's error then passes
 * through resume and is shown by run, while a headless purchase's error is dealt with in resume
 * and never reaches run.
 */
import { useRef, useState } from 'react';
import { strings } from '~/locales/i18n';
import { type RampNavigation, useRampNavigation } from '../flowNavigation';
import { useHeadlessSessionDismissal } from '../headless/navigation';
import { reportRampsError } from '../reportRampsError';
import { resumeNativePurchase } from './continueWithNativeProvider';
import { failHeadlessPurchase } from './failHeadlessPurchase';
import type { NativePurchase } from './types';

/** Runs the requests of a native provider's screen, and handles their errors. */
export function useNativeStep(headlessSessionId: string | undefined): {
  navigation: RampNavigation;
  isBusy: boolean;
  error: string | undefined;
  setError(error: string | undefined): void;
  /** Runs one request at a time. An error is shown, and the inputs stay. */
  run(work: () => Promise<void>, describe?: (error: unknown) => string | undefined): Promise<void>;
  /** Continues the purchase. An error ends a purchase that was started by another feature. */
  resume(purchase: NativePurchase): Promise<void>;
} {
  const navigation = useRampNavigation();
  const [isBusy, setIsBusy] = useState(false);
  // A ref changes at once, but isBusy only with the next render, so two quick taps would both pass
  // a check of isBusy.
  const isAtWork = useRef(false);
  const [error, setError] = useState<string>();
  useHeadlessSessionDismissal(headlessSessionId);

  async function run(work: () => Promise<void>, describe?: (error: unknown) => string | undefined): Promise<void> {
    // A call during running work is dropped, not queued, and its promise resolves normally.
    if (isAtWork.current) return;
    isAtWork.current = true;
    setError(undefined);
    setIsBusy(true);
    try {
      await work();
    } catch (failure) {
      const context = { message: 'A step with the native provider failed' };
      const text = reportRampsError(failure, context, strings('deposit.buildQuote.unexpectedError'));
      // The failure is reported even if describe supplies its own text; undefined from describe
      // selects the general text.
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
      // Nothing is thrown from here, so the caller sees a normal return even though the purchase
      // has failed.
      failHeadlessPurchase(purchase.headlessSessionId, failure, navigation);
    }
  }

  return { navigation, isBusy, error, setError, run, resume };
}

/*
 * Prepares error reporting in a fixed order: tags, then the global handler, then the wait for the
 * stored consent. The first two steps run synchronously, so errors are caught while the consent is
 * still being read.
 */
import { captureCrash, captureException, sendLastCrash } from './client';
import { hasMetricsConsent } from './consent';
import { setOtaUpdateContext } from './setOtaUpdateContext';

type ErrorUtils = {
  getGlobalHandler(): (error: unknown, isFatal?: boolean) => void;
  setGlobalHandler(handler: (error: unknown, isFatal?: boolean) => void): void;
};

/** Starts to report crashes and applies the user's stored choice. Called once, before the first render. */
export async function setUpErrorReports(): Promise<{ isConsentGiven: boolean }> {
  setOtaUpdateContext();
  reportCrashes((globalThis as { ErrorUtils?: ErrorUtils }).ErrorUtils);
  const isConsentGiven = await hasMetricsConsent();
  sendLastCrash();
  return { isConsentGiven };
}

function reportCrashes(errorUtils: ErrorUtils | undefined): void {
  // The previous handler is fetched before it is replaced, and it runs even when capturing throws.
  const handleError = errorUtils?.getGlobalHandler();
  errorUtils?.setGlobalHandler((error, isFatal) => {
    try {
      if (isFatal) captureCrash(error);
      else captureException(error);
    } finally {
      handleError?.(error, isFatal);
    }
  });
}

import type { TransakKycRequirement } from '@nembra/ramps-controller';
import { useState } from 'react';
import { SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { useInterval } from '~/hooks/useInterval';
import { isHttpUnauthorized } from './signIn';

const ASK_MS = 3 * SECOND;

/** Polls the status of the provider's identity check while the screen is open. */
export function useIdentityCheck(quoteId: string, onSignedOut: () => void): TransakKycRequirement | undefined {
  const [requirement, setRequirement] = useState<TransakKycRequirement>();
  const isDecided = requirement?.isAllowedToPlaceOrder || requirement?.status === 'REJECTED';
  useInterval(
    async () => {
      try {
        setRequirement(await EngineHolder.context.RampsController.transakGetKycRequirement(quoteId));
      } catch (error) {
        // After a network error, the next poll tries again.
        if (isHttpUnauthorized(error)) onSignedOut();
      }
    },
    { delay: isDecided ? 0 : ASK_MS, immediate: true },
  );
  return requirement;
}

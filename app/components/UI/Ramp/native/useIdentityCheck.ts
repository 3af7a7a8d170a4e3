import type { TransakKycRequirement } from '@nembra/ramps-controller';
import { useState } from 'react';
import { SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { useInterval } from '~/hooks/useInterval';
import { isHttpUnauthorized } from './signIn';

const ASK_MS = 3 * SECOND;

/** Asks how the provider's look at the user stands, as long as the screen is there. */
export function useIdentityCheck(quoteId: string, onSignedOut: () => void): TransakKycRequirement | undefined {
  const [requirement, setRequirement] = useState<TransakKycRequirement>();
  const isDecided = requirement?.isAllowedToPlaceOrder || requirement?.status === 'REJECTED';
  useInterval(
    async () => {
      try {
        setRequirement(await EngineHolder.context.RampsController.transakGetKycRequirement(quoteId));
      } catch (error) {
        // Without a network the next turn asks again.
        if (isHttpUnauthorized(error)) onSignedOut();
      }
    },
    { delay: isDecided ? 0 : ASK_MS, immediate: true },
  );
  return requirement;
}

/*
 * Scans the active quote when it is sold from Solana and keeps the resulting warning in state. An
 * effect starts the scan and remembers its request id and scan function, so that a new quote
 * object with the same id is not scanned twice. A new id or account aborts the scan before it, and
 * `describeFinding` turns the answer into the text to show.
 */
import type { BridgeQuote } from '@nembra/bridge-controller';
import { useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { selectIsSolanaSourced } from '~/selectors/bridge';
import { isVornDistribution } from '~/util/vorn';
import { type ScanResponse, useValidateBridgeTx } from './useValidateBridgeTx';

type Validate = ReturnType<typeof useValidateBridgeTx>['validateBridgeTx'];

/** The security service's warning about a trade on Solana. Undefined if the scan failed. */
export function useValidatedQuote(activeQuote: BridgeQuote | undefined): string | undefined {
  const { validateBridgeTx } = useValidateBridgeTx();
  const isSolanaSourced = useSelector(selectIsSolanaSourced);
  const [blockaidError, setBlockaidError] = useState<string>();
  const lastValidated = useRef<{ requestId: string; validate: Validate }>(undefined);
  const running = useRef<AbortController>(undefined);

  const isScanned =
    !isVornDistribution() && isSolanaSourced && activeQuote !== undefined && !activeQuote.quote.gasIncluded;

  useEffect(() => {
    if (!isScanned) {
      lastValidated.current = undefined;
      setBlockaidError(undefined);
      return;
    }
    const { requestId } = activeQuote.quote;
    const last = lastValidated.current;
    if (last?.requestId === requestId && last.validate === validateBridgeTx) return;
    const own = { requestId, validate: validateBridgeTx };
    lastValidated.current = own;
    running.current?.abort();
    const abort = new AbortController();
    running.current = abort;
    validateBridgeTx({ quoteResponse: activeQuote, signal: abort.signal }).then(
      (response) => {
        // An aborted scan may still settle. Without this check, its late answer could replace that
        // of a newer quote.
        if (running.current === abort) setBlockaidError(describeFinding(response));
      },
      () => {
        if (running.current !== abort) return;
        // Allows another scan of the same quote.
        if (lastValidated.current === own) lastValidated.current = undefined;
        setBlockaidError(undefined);
      },
    );
  }, [isScanned, activeQuote, validateBridgeTx]);

  useEffect(() => () => running.current?.abort(), []);
  // Hides the old warning in the same render in which scanning stops to apply; the effect clears
  // the state only afterwards.
  return isScanned ? blockaidError : undefined;
}

export function describeFinding({ status, result, error, error_details }: ScanResponse): string | undefined {
  if (status !== 'ERROR') return undefined;
  // `||` is needed here, because an empty reason must fall through to `error`, and an empty
  // `error` must become undefined.
  return error_details?.message ? `The ${error_details.message}.` : result?.validation?.reason || error || undefined;
}

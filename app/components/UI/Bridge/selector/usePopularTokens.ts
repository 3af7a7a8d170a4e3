/*
 * Runs the given fetch function and returns its tokens, or the given fallback list while waiting
 * and after a failure.
 */
import type { BridgeToken } from '@nembra/bridge-controller';
import { useEffect, useState } from 'react';

type Popular = {
  /** Shown until the service has answered, and if it fails. */
  includeAssets: readonly BridgeToken[];
  fetchTokens(signal: AbortSignal): Promise<BridgeToken[]>;
};

const NONE: readonly BridgeToken[] = [];

/** Loads the list again whenever `fetchTokens` changes. */
export function usePopularTokens({ includeAssets, fetchTokens }: Popular): {
  popularTokens: readonly BridgeToken[];
  isLoading: boolean;
} {
  // Each answer is stored with the function that produced it, so after a change the old answer
  // stops counting without a reset.
  const [answer, setAnswer] = useState<{ fetchTokens: Popular['fetchTokens']; tokens?: BridgeToken[] }>();
  const [begun, setBegun] = useState<Popular['fetchTokens']>();

  useEffect(() => {
    const abort = new AbortController();
    // Wrapped, because a state setter would call a bare function as an updater.
    setBegun(() => fetchTokens);
    const settle = (tokens?: BridgeToken[]) => {
      if (!abort.signal.aborted) setAnswer({ fetchTokens, tokens });
    };
    // A rejection is stored as an answer without tokens, which ends the loading state.
    fetchTokens(abort.signal).then(settle, () => settle());
    return () => abort.abort();
  }, [fetchTokens]);

  const current = answer?.fetchTokens === fetchTokens ? answer : undefined;
  return {
    popularTokens: begun === undefined ? NONE : (current?.tokens ?? includeAssets),
    isLoading: current === undefined,
  };
}

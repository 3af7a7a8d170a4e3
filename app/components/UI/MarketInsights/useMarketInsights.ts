import type { MarketInsightsReport } from '@nembra/ai-digest-controller';
import { useEffect, useMemo, useState } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { formatRelativeTime } from '~/util/formatRelativeTime';

type State = {
  report: MarketInsightsReport | null;
  /** Whose report it is. */
  reportAssetId: string | null;
  isLoading: boolean;
  error: string | null;
};

const NOTHING: State = { report: null, reportAssetId: null, isLoading: false, error: null };
const LOADING: State = { ...NOTHING, isLoading: true };

/** What a machine has written about an asset's market. `attempt` loads anew when it changes. */
export function useMarketInsights(
  assetId: string | undefined,
  enabled = false,
  attempt = 0,
): State & { /** The age of the report, in words. */ timeAgo: string } {
  const isWanted = enabled && Boolean(assetId);
  const [state, setState] = useState(isWanted ? LOADING : NOTHING);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt asks for the same.
  useEffect(() => {
    if (!isWanted || !assetId) return setState(NOTHING);
    // An answer for the former asset must not take the place of this one's.
    let isSuperseded = false;
    const settle = (next: State) => {
      if (!isSuperseded) setState(next);
    };
    setState(LOADING);
    EngineHolder.context.AiDigestController.fetchMarketInsights(assetId).then(
      (report) => settle(report ? { ...NOTHING, report, reportAssetId: assetId } : NOTHING),
      (error) => settle({ ...NOTHING, error: error instanceof Error ? error.message : 'Failed to fetch insights' }),
    );
    return () => {
      isSuperseded = true;
    };
  }, [assetId, isWanted, attempt]);

  const { report } = state;
  const timeAgo = useMemo(() => (report ? formatRelativeTime(report.generatedAt) : ''), [report]);
  return { ...state, timeAgo };
}

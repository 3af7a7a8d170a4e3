import type { MarketInsightsReport } from '@nembra/ai-digest-controller';
import { useEffect, useMemo, useState } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { formatRelativeTime } from '~/util/formatRelativeTime';

type State = {
  report: MarketInsightsReport | null;
  /** The asset that the report is about. */
  reportAssetId: string | null;
  isLoading: boolean;
  error: string | null;
};

const NOTHING: State = { report: null, reportAssetId: null, isLoading: false, error: null };
const LOADING: State = { ...NOTHING, isLoading: true };

/** The AI-generated report about an asset's market. Changing `attempt` loads it again. */
export function useMarketInsights(
  assetId: string | undefined,
  enabled = false,
  attempt = 0,
): State & { /** Age of the report, as text. */ timeAgo: string } {
  const isWanted = enabled && Boolean(assetId);
  const [state, setState] = useState(isWanted ? LOADING : NOTHING);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new attempt repeats the request.
  useEffect(() => {
    if (!isWanted || !assetId) return setState(NOTHING);
    // An answer for the previous asset must not replace the current one.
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

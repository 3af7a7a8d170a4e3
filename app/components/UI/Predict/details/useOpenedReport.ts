import { PredictEventValues, type PredictMarketRecord } from '@nembra/predict-controller';
import { useEffect, useEffectEvent } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { useParams } from '~/util/navigation/navUtils';
import { presentOrigin } from '../entry/previewSheet';
import type { PredictMarketDetailsParams } from '../frame/usePredictNavigation';

/** Reports that a market was opened, and which tab is shown. */
export function useOpenedReport(
  { id, title, category, tags, slug, game }: PredictMarketRecord,
  marketDetailsViewed: string,
): void {
  const { entryPoint = PredictEventValues.ENTRY_POINT.PREDICT_FEED, ...origin } =
    useParams<PredictMarketDetailsParams>();
  const { transactionActiveAbTests: activeAbTests, ...screen } = presentOrigin(origin);
  const report = useEffectEvent((marketId: string, viewed: string) =>
    EngineHolder.context.PredictController.trackMarketDetailsOpened({
      marketId,
      marketTitle: title,
      marketCategory: category,
      marketTags: tags.map((tag) => tag.slug),
      entryPoint,
      ...screen,
      marketDetailsViewed: viewed,
      marketSlug: slug,
      gameId: game?.id,
      gameStartTime: game?.startTime,
      gameLeague: game?.league,
      gameStatus: game?.status,
      gamePeriod: game?.period,
      gameClock: game?.elapsed,
      activeAbTests,
    }),
  );
  useEffect(() => report(id, marketDetailsViewed), [id, marketDetailsViewed]);
}

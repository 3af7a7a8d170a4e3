import { correctedNow } from '@nembra/controller-host';
import { useTailwind, useThemeColors } from '@nembra/design-system';
import type { PredictGame, PredictMarketRecord } from '@nembra/predict-controller';
import { keepPreviousData, useQueries } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { useInterval } from '~/hooks/useInterval';
import { strings } from '~/locales/i18n';
import { buildButtonItems } from '../cards/sportButtons';
import { ChanceChart, DetailsChartLegend, TimeframeChips } from '../chart/ChanceChart';
import { ChartStates } from '../chart/ChartStates';
import type { ChartSeries } from '../chart/layOutChart';
import { getTeamColors } from '../chart/teamColors';
import { useLiveSeries } from '../chart/useLiveSeries';
import { gatherHistories, toChartPoints } from '../details/useChartData';
import { predictPriceHistoryOptions } from '../queries/predictQueries';
import { PREDICT_GAME_DETAILS_CONTENT_TEST_IDS as ids } from '../testIds';
import {
  GAME_TIMEFRAMES,
  type GameTimeframe,
  getDefaultTimeframe,
  getGameRange,
  getMinuteTimestamp,
} from './gameTimeframes';

export const PREDICT_GAME_CHART_CONTENT_TEST_IDS = { RETRY_BUTTON: 'retry-button' } as const;

type Props = { market: PredictMarketRecord; game: PredictGame };
const TIMEFRAMES = Object.keys(GAME_TIMEFRAMES) as GameTimeframe[];

/** The history of both teams' chances. */
export function PredictGameChart({ market, game }: Props) {
  const tw = useTailwind();
  const [chosen, setChosen] = useState<GameTimeframe>();
  const isPlayed = game.status === 'ongoing';
  const timeframes = isPlayed ? TIMEFRAMES : TIMEFRAMES.filter((timeframe) => timeframe !== 'live');
  // After a game has ended, the live range is no longer available.
  const timeframe = chosen && timeframes.includes(chosen) ? chosen : getDefaultTimeframe(game.status);
  return (
    <View style={tw('gap-3')} testID={ids.GAME_CHART}>
      <PredictGameChartContent market={market} game={game} timeframe={timeframe} />
      <TimeframeChips
        timeframes={timeframes}
        labels={(value) => strings(`predict.chart.${value}`)}
        value={timeframe}
        onChange={setChosen}
        testID="predict-game-chart-timeframes"
      />
    </View>
  );
}

function PredictGameChartContent({ market, game, timeframe }: Props & { timeframe: GameTimeframe }) {
  const data = useGameChartData({ market, game, timeframe });
  const series = useLiveSeries(data.series);
  if (series.length === 0) {
    return (
      <ChartStates
        {...data}
        testID="predict-game-chart-nothing"
        retryTestID={PREDICT_GAME_CHART_CONTENT_TEST_IDS.RETRY_BUTTON}
      />
    );
  }
  return (
    <>
      <DetailsChartLegend series={series} />
      <ChanceChart series={series} />
    </>
  );
}

function useGameChartData({ market: { outcomes }, game, timeframe }: Props & { timeframe: GameTimeframe }) {
  const background = useThemeColors()['background-default'];
  const [minute, setMinute] = useState(() => getMinuteTimestamp(correctedNow()));
  const isLive = timeframe === 'live';
  useInterval(() => setMinute(getMinuteTimestamp(correctedNow())), { delay: isLive ? 5000 : undefined });
  const { homeTeam, awayTeam, league } = game;
  const tracked = useMemo(() => {
    const items = buildButtonItems({ outcomes, game: { homeTeam, awayTeam, league } as PredictGame });
    const colors = getTeamColors(
      items.map(({ teamColor }) => teamColor),
      background,
    );
    return items.map(({ key: id, label }, index) => ({ id, label, color: colors[index] }));
  }, [outcomes, homeTeam, awayTeam, league, background]);
  const { interval, fidelity } = GAME_TIMEFRAMES[timeframe];
  const range = isLive ? getGameRange(game, minute) : undefined;
  const histories = useQueries({
    queries: tracked.map(({ id }) => ({
      ...predictPriceHistoryOptions({ marketId: id, interval, fidelity, ...range }),
      placeholderData: isLive ? keepPreviousData : undefined,
    })),
    combine: gatherHistories,
  });
  const { answers, isLoading, isError, refetch } = histories;
  const series = useMemo<ChartSeries[]>(
    () =>
      tracked
        .map((one, index) => ({ ...one, points: toChartPoints(answers[index] ?? []) }))
        .filter(({ points }) => points.length > 1),
    [tracked, answers],
  );
  return { series, isLoading, isError, refetch };
}

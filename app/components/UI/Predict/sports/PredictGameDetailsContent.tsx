import { useTailwind } from '@nembra/design-system';
import type { PredictGame } from '@nembra/predict-controller';
import { View } from 'react-native';
import { MarketDetailsHeader } from '../details/MarketDetailsHeader';
import { MarketDetailsStatus } from '../details/MarketDetailsStatus';
import { type MarketDetailsProps, MarketDetailsTabs } from '../details/MarketDetailsTabs';
import { useLiveGame } from '../queries/useLiveGame';
import { PredictGameChart } from './PredictGameChart';
import { PredictSportScoreboard } from './PredictSportScoreboard';

/** A game with its score, chart and outcomes. */
export function PredictGameDetailsContent(details: MarketDetailsProps & { game: PredictGame }) {
  const tw = useTailwind();
  const { market } = details;
  const game = useLiveGame(details.game) ?? details.game;
  return (
    <View style={tw('gap-3')}>
      <MarketDetailsHeader title={market.title} hasPicture={false} />
      <MarketDetailsStatus market={market} />
      <PredictSportScoreboard game={game} />
      <PredictGameChart market={market} game={game} />
      <MarketDetailsTabs {...details} />
    </View>
  );
}

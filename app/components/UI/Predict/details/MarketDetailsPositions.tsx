import { useTailwind } from '@nembra/design-system';
import type { PredictMarketRecord, PredictPositionRecord } from '@nembra/predict-controller';
import { View } from 'react-native';
import { PredictPositionRow } from '../positions/PredictPositionRow';
import { PREDICT_PICKS_TEST_ID, PREDICT_PICKS_TEST_IDS } from '../testIds';
import { CashOutButton } from './CashOutButton';

type Props = { market: PredictMarketRecord; positions: readonly PredictPositionRecord[] };

/** The user's positions in this market. */
export function MarketDetailsPositions({ market, positions }: Props) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-2 pt-2')} testID={PREDICT_PICKS_TEST_ID}>
      {positions.map((position) => (
        <View key={position.id} testID={PREDICT_PICKS_TEST_ID + PREDICT_PICKS_TEST_IDS.ITEM + position.id}>
          <PredictPositionRow position={position} hasTitle={false} question={findQuestion(market, position)} />
          <CashOutButton market={market} position={position} />
        </View>
      ))}
    </View>
  );
}

/** Names the outcome, since a market can have several for the same team, such as winning and winning by two. */
const findQuestion = ({ outcomes }: PredictMarketRecord, { outcomeId }: PredictPositionRecord) =>
  outcomes.length > 1 ? outcomes.find(({ id }) => id === outcomeId)?.groupItemTitle : undefined;

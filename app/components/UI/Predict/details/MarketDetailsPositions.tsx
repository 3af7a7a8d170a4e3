import { useTailwind } from '@nembra/design-system';
import type { PredictMarketRecord, PredictPositionRecord } from '@nembra/predict-controller';
import { View } from 'react-native';
import { PredictPositionRow } from '../positions/PredictPositionRow';
import { CashOutButton } from './CashOutButton';

type Props = { market: PredictMarketRecord; positions: readonly PredictPositionRecord[] };

/** What the user has bet on this market. */
export function MarketDetailsPositions({ market, positions }: Props) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-2 pt-2')} testID="predict-picks">
      {positions.map((position) => (
        <View key={position.id}>
          <PredictPositionRow position={position} hasTitle={false} />
          <CashOutButton market={market} position={position} />
        </View>
      ))}
    </View>
  );
}

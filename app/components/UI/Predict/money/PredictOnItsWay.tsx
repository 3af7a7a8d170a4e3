import { Text, TextColor, useTailwind } from '@nembra/design-system';
import { PREDICT_ON_ITS_WAY_TEST_ID } from '../testIds';
import { usePredictOnItsWay } from './usePredictOnItsWay';

/** Says that a bet or money for the balance is on its way. */
export function PredictOnItsWay() {
  const tw = useTailwind();
  const onItsWay = usePredictOnItsWay();
  if (!onItsWay) return null;
  return (
    <Text color={TextColor.TextAlternative} style={tw('pb-4')} testID={PREDICT_ON_ITS_WAY_TEST_ID}>
      {onItsWay.text}
    </Text>
  );
}

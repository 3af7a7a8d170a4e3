import { Button, useTailwind } from '@nembra/design-system';
import {
  getPredictBuyPrice,
  type PredictMarketRecord,
  PredictMarketStatus,
  type PredictPositionRecord,
} from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { MONEY_FLOWS } from '../entry/moneyFlows';
import { type BuyPress, takesBets } from '../entry/useBuyPress';
import { usePredictActionGuard } from '../entry/usePredictActionGuard';
import { getFeaturedChoices } from '../home/choices';
import { PriceButton } from '../parts/PriceButton';
import { useLiveMarketPrices } from '../queries/useLiveMarketPrices';

const ids = {
  claim: 'predict-claim-button',
  bet: { yes: 'predict-bet-buttons-yes', draw: 'predict-bet-buttons-draw', no: 'predict-bet-buttons-no' },
} as const;

type Props = {
  market: PredictMarketRecord;
  positions: readonly PredictPositionRecord[];
  onBuyPress?: BuyPress;
};

/** What can be done with a market, in reach of a thumb: to claim what it has brought, else to bet on it. */
export function PredictActionButtons({ market, positions, onBuyPress }: Props) {
  const { claim } = MONEY_FLOWS;
  if (claim && positions.some(({ claimable }) => claimable)) return <PredictClaimButton claim={claim} />;
  if (!onBuyPress || market.status !== PredictMarketStatus.OPEN) return null;
  return <PredictBetButtons market={market} onBuyPress={onBuyPress} />;
}

/** Whether there is anything to do: an empty bar would only take room. */
export const hasActions = ({ market, positions, onBuyPress }: Props) =>
  (MONEY_FLOWS.claim !== undefined && positions.some(({ claimable }) => claimable)) ||
  (onBuyPress !== undefined && market.status === PredictMarketStatus.OPEN && getBets(market).length > 0);

/** With many outcomes each has its buttons beside it. */
function getBets(market: PredictMarketRecord) {
  const open = market.outcomes.filter(takesBets);
  return market.game || open.length === 1 ? getFeaturedChoices(market) : [];
}

function PredictClaimButton({ claim }: { claim: NonNullable<typeof MONEY_FLOWS.claim> }) {
  const { executeGuardedAction } = usePredictActionGuard({ navigation: useNavigation<NavigationReference>() });
  return (
    <Button onPress={() => void executeGuardedAction(() => claim(), { attemptedAction: 'claim' })} testID={ids.claim}>
      {strings('predict.portfolio.claim')}
    </Button>
  );
}

function PredictBetButtons({ market, onBuyPress }: { market: PredictMarketRecord; onBuyPress: BuyPress }) {
  const tw = useTailwind();
  const bets = useMemo(() => getBets(market), [market]);
  const { getPrice } = useLiveMarketPrices(bets.map(({ key }) => key));
  const places = bets.length === 3 ? (['yes', 'draw', 'no'] as const) : (['yes', 'no'] as const);
  return (
    <View style={tw('flex-row gap-3')} testID="predict-action-buttons-bet">
      {bets.map(({ key, label, token, outcome, variant, teamColor }, index) => (
        <View key={key} style={tw('flex-1')}>
          <PriceButton
            isLarge
            label={label}
            price={takesBets(outcome) ? getPredictBuyPrice(token, getPrice(key)) : undefined}
            variant={variant}
            teamColor={teamColor}
            onPress={() => onBuyPress(outcome, token)}
            testID={ids.bet[places[index] ?? 'no']}
          />
        </View>
      ))}
    </View>
  );
}

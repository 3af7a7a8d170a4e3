import {
  getDisplayedSpreadLine,
  isLineOutcomeType,
  isMoneylineMarketType,
  isSoccerLeague,
  isSpreadOutcomeType,
  type PredictGame,
  type PredictOutcome,
  type PredictOutcomeGroup,
} from '@nembra/predict-controller';
import { memo, useState } from 'react';
import type { BuyPress } from '../entry/useBuyPress';
import { formatTraded } from '../parts/formatTraded';
import { useLiveMarketPrices } from '../queries/useLiveMarketPrices';
import { buildButtons, buildMoneylineButtons, isMoneylineLikeMarketType } from './buttons';
import { formatOutcomeCardTitle, getSportsMarketTypeLabel, getSportsMarketTypeLabelForGame } from './labels';
import { getMoneylineButtonEntries } from './moneyline';
import { PredictSportLineSelector } from './PredictSportLineSelector';
import { PREDICT_SPORT_OUTCOME_CARD_TEST_IDS, SportOutcomeCard } from './SportOutcomeCard';

/** Decided by one half, or only after extra time. */
const NON_REG_TIME_TYPES = ['half', 'to_advance', 'to_qualify', 'penalty_shootout'];

type CardProps = { game: PredictGame; onBuyPress?: BuyPress; onRegTimeInfoPress: () => void; title?: string };

/** Most markets of a soccer game only count regular time, without extra time. */
export const shouldShowRegTimeTag = ({
  game,
  sportsMarketType = '',
}: {
  game?: PredictGame;
  sportsMarketType?: string;
}) => isSoccerLeague(game?.league) && !NON_REG_TIME_TYPES.some((type) => sportsMarketType.toLowerCase().includes(type));

/** The markets of a group, each with the card for its kind. */
export const OutcomesContent = memo(function OutcomesContent({
  group,
  ...props
}: CardProps & { group: PredictOutcomeGroup }) {
  if (group.subgroups?.length) {
    return group.subgroups.map((subgroup) => (
      <OutcomesContent
        key={subgroup.key}
        {...props}
        group={subgroup}
        title={getSportsMarketTypeLabelForGame(subgroup.key, subgroup.title, props.game)}
      />
    ));
  }
  const { outcomes } = group;
  const type = outcomes[0]?.sportsMarketType;
  const lines = outcomes.filter(({ line }) => line !== undefined);
  if (isLineOutcomeType(type) && lines.length > 1) return <LineOutcomeCard outcomes={lines} {...props} />;
  // The first buttons of other markets would all be labelled "Yes".
  const isThreeWay = outcomes.length > 1 && isMoneylineMarketType(type) && outcomes.every(isYesOrNo);
  if (isThreeWay || (outcomes.length === 1 && isMoneylineLikeMarketType(type))) {
    return <MoneylineCard outcomes={outcomes} {...props} />;
  }
  return outcomes.map((outcome) => <SimpleOutcomeCard key={outcome.id} outcome={outcome} {...props} />);
});

/** An outcome with "yes" and "no" tokens. */
const isYesOrNo = ({ negRisk, tokens }: PredictOutcome) => negRisk || tokens[1]?.title.toLowerCase() === 'no';

const SimpleOutcomeCard = memo(function SimpleOutcomeCard({
  outcome,
  game,
  onBuyPress,
  onRegTimeInfoPress,
}: CardProps & { outcome: PredictOutcome }) {
  const { getPrice } = useLiveMarketPrices(outcome.tokens.map(({ id }) => id));
  return (
    <SportOutcomeCard
      title={formatOutcomeCardTitle(outcome)}
      subtitle={formatTraded(outcome.volume)}
      buttons={buildButtons(outcome, game, outcome.sportsMarketType, getPrice)}
      onBuyPress={onBuyPress}
      showRegTimeTag={shouldShowRegTimeTag({ game, sportsMarketType: outcome.sportsMarketType })}
      onPressRegTimeInfo={onRegTimeInfoPress}
    />
  );
});

const MoneylineCard = memo(function MoneylineCard({
  outcomes,
  game,
  title,
  onBuyPress,
  onRegTimeInfoPress,
}: CardProps & { outcomes: readonly PredictOutcome[] }) {
  const { getPrice } = useLiveMarketPrices(getMoneylineButtonEntries(outcomes, game).map(({ token }) => token.id));
  const sportsMarketType = outcomes[0]?.sportsMarketType;
  return (
    <SportOutcomeCard
      title={title ?? getSportsMarketTypeLabel(sportsMarketType ?? 'moneyline')}
      subtitle={formatTraded(outcomes.reduce((sum, { volume }) => sum + volume, 0))}
      buttons={buildMoneylineButtons(outcomes, game, getPrice)}
      onBuyPress={onBuyPress}
      showRegTimeTag={shouldShowRegTimeTag({ game, sportsMarketType })}
      onPressRegTimeInfo={onRegTimeInfoPress}
    />
  );
});

/** A card for markets that only differ in their line. The user selects one. */
const LineOutcomeCard = memo(function LineOutcomeCard({
  outcomes,
  game,
  title,
  onBuyPress,
  onRegTimeInfoPress,
}: CardProps & { outcomes: readonly PredictOutcome[] }) {
  const [selectedId, setSelectedId] = useState(() => findBalanced(outcomes).id);
  const selected = Math.max(
    0,
    outcomes.findIndex(({ id }) => id === selectedId),
  );
  const outcome = outcomes[selected]!;
  const { getPrice } = useLiveMarketPrices(outcome.tokens.map(({ id }) => id));
  const { sportsMarketType } = outcome;
  return (
    <SportOutcomeCard
      title={title ?? getSportsMarketTypeLabel(sportsMarketType ?? '')}
      subtitle={formatTraded(outcomes.reduce((sum, { volume }) => sum + volume, 0))}
      buttons={buildButtons(outcome, game, sportsMarketType, getPrice)}
      onBuyPress={onBuyPress}
      showRegTimeTag={shouldShowRegTimeTag({ game, sportsMarketType })}
      onPressRegTimeInfo={onRegTimeInfoPress}
    >
      <PredictSportLineSelector
        lines={outcomes.map(describeLine)}
        selected={selected}
        onSelect={(index) => setSelectedId(outcomes[index]!.id)}
        testID={PREDICT_SPORT_OUTCOME_CARD_TEST_IDS.LINE_SELECTOR}
      />
    </SportOutcomeCard>
  );
});

/** The line with the most even chances. */
const findBalanced = (outcomes: readonly PredictOutcome[]): PredictOutcome => {
  const distance = ({ tokens }: PredictOutcome) => Math.abs((tokens[0]?.price ?? 1) - 0.5);
  return outcomes.reduce((best, outcome) => (distance(outcome) < distance(best) ? outcome : best));
};

const describeLine = (outcome: PredictOutcome): string => {
  const line = isSpreadOutcomeType(outcome.sportsMarketType) ? getDisplayedSpreadLine(outcome) : undefined;
  return String(line ?? outcome.line);
};

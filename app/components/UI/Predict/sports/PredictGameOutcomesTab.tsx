import { SectionHeader, useTailwind } from '@nembra/design-system';
import {
  buildOutcomeGroups,
  OPEN_PREDICT_OUTCOME_STATUS,
  type PredictGame,
  type PredictOutcome,
} from '@nembra/predict-controller';
import { memo, useCallback, useMemo, useState } from 'react';
import { View } from 'react-native';
import type { BuyPress } from '../entry/useBuyPress';
import { PREDICT_GAME_DETAILS_CONTENT_TEST_IDS as ids } from '../testIds';
import { getOutcomeGroupLabel } from './labels';
import { OutcomesContent } from './OutcomesContent';
import { PredictRegTimeInfoSheet } from './PredictRegTimeInfoSheet';
import { PredictGameResultsDropdown } from './ResolvedOutcomes';

type Props = { outcomes: readonly PredictOutcome[]; game: PredictGame; onBuyPress?: BuyPress };

/** All outcomes of a game in groups, followed by the decided ones. */
export const PredictGameOutcomesTab = memo(function PredictGameOutcomesTab({ outcomes, game, onBuyPress }: Props) {
  const tw = useTailwind();
  const [isExplaining, setExplaining] = useState(false);
  const explain = useCallback(() => setExplaining(true), []);
  const { open, settled } = useMemo(() => {
    const isOpen = ({ status }: PredictOutcome) => status === OPEN_PREDICT_OUTCOME_STATUS;
    return {
      open: buildOutcomeGroups(outcomes.filter(isOpen), game.league),
      settled: buildOutcomeGroups(
        outcomes.filter((outcome) => !isOpen(outcome)),
        game.league,
      ),
    };
  }, [outcomes, game.league]);
  return (
    <View style={tw('pt-2')} testID={ids.OUTCOMES_CONTENT}>
      {open.map((group) => (
        <View key={group.key}>
          {open.length > 1 ? <SectionHeader title={getOutcomeGroupLabel(group.key)} /> : null}
          <OutcomesContent group={group} game={game} onBuyPress={onBuyPress} onRegTimeInfoPress={explain} />
        </View>
      ))}
      {settled.length > 0 ? <PredictGameResultsDropdown groups={settled} game={game} /> : null}
      {isExplaining ? <PredictRegTimeInfoSheet onClose={() => setExplaining(false)} /> : null}
    </View>
  );
});

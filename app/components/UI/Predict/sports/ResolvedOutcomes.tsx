import { FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { PredictGame, PredictOutcome, PredictOutcomeGroup } from '@nembra/predict-controller';
import { View } from 'react-native';
import { Accordion } from '~/component-library/components/Accordions/Accordion';
import { strings } from '~/locales/i18n';
import { getWinner } from '../details/getWinner';
import { PREDICT_GAME_DETAILS_CONTENT_TEST_IDS as ids } from '../testIds';
import { formatOutcomeCardTitle, getOutcomeGroupLabel, getSportsMarketTypeLabelForGame } from './labels';
import { getTokenLabel } from './moneyline';

export const countOutcomeGroupOutcomes = ({ outcomes }: PredictOutcomeGroup): number => outcomes.length;

/** The decided outcomes, collapsed at first. */
export function PredictGameResultsDropdown({
  groups,
  game,
}: {
  groups: readonly PredictOutcomeGroup[];
  game: PredictGame;
}) {
  const tw = useTailwind();
  const count = groups.reduce((sum, group) => sum + countOutcomeGroupOutcomes(group), 0);
  return (
    <View testID={ids.RESULTS_DROPDOWN}>
      <Accordion title={strings('predict.sports.results', { count })}>
        <View style={tw('gap-4 py-2')} testID={ids.RESULTS_DROPDOWN_CONTENT}>
          {groups.map((group) => (
            <ResolvedOutcomeGroup key={group.key} group={group} game={game} />
          ))}
        </View>
      </Accordion>
    </View>
  );
}

function ResolvedOutcomeGroup({
  group: { key, title, outcomes, subgroups = [] },
  game,
  isSubgroup = false,
}: {
  group: PredictOutcomeGroup;
  game: PredictGame;
  isSubgroup?: boolean;
}) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-2')}>
      <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={TextColor.TextAlternative}>
        {isSubgroup ? getSportsMarketTypeLabelForGame(key, title, game) : getOutcomeGroupLabel(key)}
      </Text>
      {/* The subgroups contain the same outcomes as the group. */}
      {subgroups.length > 0
        ? subgroups.map((subgroup) => (
            <ResolvedOutcomeGroup key={subgroup.key} group={subgroup} game={game} isSubgroup />
          ))
        : outcomes.map((outcome) => <ResolvedOutcomeRow key={outcome.id} outcome={outcome} />)}
    </View>
  );
}

function ResolvedOutcomeRow({ outcome }: { outcome: PredictOutcome }) {
  const tw = useTailwind();
  const winner = getWinner(outcome);
  return (
    <View style={tw('flex-row items-center justify-between gap-3')}>
      <Text variant={TextVariant.BodyMd} style={tw('flex-1')} numberOfLines={2}>
        {formatOutcomeCardTitle(outcome)}
      </Text>
      <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium}>
        {winner ? getTokenLabel(winner) : strings('predict.market_details.closed')}
      </Text>
    </View>
  );
}

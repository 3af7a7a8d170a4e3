import { FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { PredictGame } from '@nembra/predict-controller';
import { View } from 'react-native';
import { getSides } from '../cards/SportMarketCard';
import { GameStatus } from '../parts/GameStatus';
import { getLeagueName } from '../parts/leagueNames';
import { TeamBadge } from '../parts/TeamBadge';
import { PREDICT_GAME_DETAILS_CONTENT_TEST_IDS } from '../testIds';

/** Both sides of a game with their score, and where it stands. */
export function SportScoreboard({
  game,
  testID = PREDICT_GAME_DETAILS_CONTENT_TEST_IDS.GAME_SCOREBOARD,
}: {
  game: PredictGame;
  testID?: string;
}) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-4 rounded-2xl bg-section p-4')} testID={testID}>
      <View style={tw('flex-row items-center justify-between gap-3')}>
        <GameStatus game={game} testID={`${testID}-status`} />
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {getLeagueName(game.league)}
        </Text>
      </View>
      {getSides(game).map(({ key, team, score }) => (
        <View key={key} accessible style={tw('flex-row items-center gap-3')}>
          <TeamBadge team={team} size={40} testID={`${testID}-${key}-team-logo`} />
          <View style={tw('flex-1')}>
            <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium} numberOfLines={1}>
              {team.name}
            </Text>
            {team.record ? (
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {team.record}
              </Text>
            ) : null}
          </View>
          <Text variant={TextVariant.HeadingLg} testID={`${testID}-${key}-score`}>
            {score}
          </Text>
        </View>
      ))}
    </View>
  );
}

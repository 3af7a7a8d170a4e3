import { FontWeight, Text, TextColor, TextVariant, useTailwind, useThemeColors } from '@nembra/design-system';
import type { PredictGame, PredictSportTeam } from '@nembra/predict-controller';
import { View } from 'react-native';
import { getLocaleLanguageCode, strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { getSides } from '../cards/SportMarketCard';
import { GameStatus } from '../parts/GameStatus';
import { getLeagueName } from '../parts/leagueNames';
import { TeamBadge } from '../parts/TeamBadge';
import { PREDICT_GAME_DETAILS_CONTENT_TEST_IDS } from '../testIds';
import { getLeagueConfig } from './leagueConfig';

export const PREDICT_SPORT_SCOREBOARD_TEST_IDS = {
  HOME_TEAM_LOGO: '-home-team-logo',
  AWAY_TEAM_LOGO: '-away-team-logo',
} as const;
const LOGO_IDS = {
  home: PREDICT_SPORT_SCOREBOARD_TEST_IDS.HOME_TEAM_LOGO,
  away: PREDICT_SPORT_SCOREBOARD_TEST_IDS.AWAY_TEAM_LOGO,
};
const LOGO_SIZE = 40;

/** "Sun, December 27" and "4:30 PM", in the user's language. */
export function formatGameDateTime(timestamp: string | number): { date: string; time: string } {
  const write = (options: Intl.DateTimeFormatOptions) =>
    getIntlDateTimeFormatter(getLocaleLanguageCode(), options).format(new Date(timestamp));
  return {
    date: write({ weekday: 'short', month: 'long', day: 'numeric' }),
    time: write({ hour: 'numeric', minute: '2-digit' }),
  };
}

/** Both teams with their scores, and the status of the game. */
export function PredictSportScoreboard({
  game,
  testID = PREDICT_GAME_DETAILS_CONTENT_TEST_IDS.GAME_SCOREBOARD,
}: {
  game: PredictGame;
  testID?: string;
}) {
  const tw = useTailwind();
  return (
    <View style={tw('gap-4 rounded-2xl bg-section p-4')} testID={testID}>
      <View style={tw('flex-row flex-wrap items-center justify-between gap-x-3')}>
        <GameTime game={game} testID={`${testID}-status`} />
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {getLeagueName(game.league)}
        </Text>
      </View>
      {getSides(game).map(({ key, team, score }) => (
        <View key={key} accessible style={tw('flex-row items-center gap-3')}>
          <TeamLogo team={team} league={game.league} testID={testID + LOGO_IDS[key]} />
          <View style={tw('flex-1')}>
            <View style={tw('flex-row items-center gap-2')}>
              <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium} numberOfLines={1} style={tw('shrink')}>
                {team.name}
              </Text>
              <Possession game={game} team={team} testID={`${testID}-${key}-possession`} />
            </View>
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

function GameTime({ game, testID }: { game: PredictGame; testID: string }) {
  const isKnown = !Number.isNaN(Date.parse(game.startTime));
  if (game.status !== 'scheduled' || !isKnown) return <GameStatus game={game} testID={testID} />;
  const { date, time } = formatGameDateTime(game.startTime);
  return (
    <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} testID={testID}>
      {`${date}, ${time}`}
    </Text>
  );
}

/** The league's own team icon, or else the team's badge. */
function TeamLogo({ team, league, testID }: { team: PredictSportTeam; league: string; testID: string }) {
  const tw = useTailwind();
  const { TeamIcon } = getLeagueConfig(league);
  if (!TeamIcon || !team.color) return <TeamBadge team={team} size={LOGO_SIZE} testID={testID} />;
  return (
    <View aria-hidden style={tw('rounded-lg bg-default')} testID={testID}>
      <TeamIcon size={LOGO_SIZE} color={team.color} />
    </View>
  );
}

function Possession({ game, team, testID }: { game: PredictGame; team: PredictSportTeam; testID: string }) {
  const { 'icon-alternative': color = '' } = useThemeColors();
  const { PossessionIcon } = getLeagueConfig(game.league);
  const hasBall = game.status === 'ongoing' && game.turn?.toLowerCase() === team.abbreviation.toLowerCase();
  if (!PossessionIcon || !hasBall) return null;
  return (
    <View accessible accessibilityRole="image" accessibilityLabel={strings('predict.sports.has_ball')} testID={testID}>
      <PossessionIcon size={14} color={color} />
    </View>
  );
}

/*
 * Decides how a game's state reads and shows it in one row. The live check controls the mark, the
 * stronger text colour and the spoken-style prefix, while the text itself comes from the game's
 * progress or its start time.
 */
import { FontWeight, Text, TextColor, TextVariant, useOneLine, useTailwind } from '@nembra/design-system';
import type { PredictGame } from '@nembra/predict-controller';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { formatGameStartTime, getSportLiveStatusText, isGameEnded } from '~/util/predict';

/**
 * The status alone is not enough, since a game can still be marked as ongoing when isGameEnded
 * already holds.
 */
export const isGameLive = (game: PredictGame) => game.status === 'ongoing' && !isGameEnded(game);

/** "Q3 • 08:42", "Final", or the start time. */
export function getGameStatusText(game: PredictGame): string {
  // Only a scheduled game that has not ended goes on to the start time. An empty live text falls
  // back to the general live label.
  if (game.status !== 'scheduled' || isGameEnded(game)) {
    return getSportLiveStatusText(game) || strings('predict.sports.live');
  }
  const { date, time } = formatGameStartTime(game.startTime);
  // An empty date or time is dropped, so no stray comma remains.
  return [date, time].filter(Boolean).join(', ');
}

/** The status of a game, with a mark if it is live. */
export function GameStatus({ game, testID }: { game: PredictGame; testID?: string }) {
  const tw = useTailwind();
  const isLive = isGameLive(game);
  const numberOfLines = useOneLine();
  return (
    <View style={tw('shrink flex-row items-center gap-2')}>
      {isLive ? <View style={tw('h-2 w-2 rounded-full bg-primary-default')} /> : null}
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        color={isLive ? TextColor.TextDefault : TextColor.TextAlternative}
        numberOfLines={numberOfLines}
        style={tw('shrink')}
        testID={testID}
      >
        {isLive ? `${strings('predict.sports.live')}, ${getGameStatusText(game)}` : getGameStatusText(game)}
      </Text>
    </View>
  );
}

import { FontWeight, Text, TextColor, TextVariant, useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import { getLeagueTeamOrder, getPredictBuyPrice, type PredictGame } from '@nembra/predict-controller';
import { memo, useMemo } from 'react';
import { View } from 'react-native';
import { takesBets } from '../entry/useBuyPress';
import { formatTraded } from '../parts/formatTraded';
import { GameStatus, getGameStatusText } from '../parts/GameStatus';
import { getLeagueName } from '../parts/leagueNames';
import { PriceButton } from '../parts/PriceButton';
import { TeamBadge } from '../parts/TeamBadge';
import { useLiveGame } from '../queries/useLiveGame';
import { useLiveMarketPrices } from '../queries/useLiveMarketPrices';
import { CardFrame } from './CardFrame';
import { buildButtonItems } from './sportButtons';
import type { PredictMarketCardProps } from './types';
import { useMarketCard } from './useMarketCard';

/** The two teams in the order of their league. */
export function getSides(game: PredictGame) {
  const home = { key: 'home', team: game.homeTeam, score: game.score?.home } as const;
  const away = { key: 'away', team: game.awayTeam, score: game.score?.away } as const;
  return getLeagueTeamOrder(game.league) === 'home-away' ? [home, away] : [away, home];
}

/** The card of a game, with its live score and a price for each result. */
export const SportMarketCard = memo(function SportMarketCard(props: PredictMarketCardProps & { game: PredictGame }) {
  const { market, isCarousel, cardPressDisabled, testID } = props;
  const tw = useTailwind();
  const { open, press } = useMarketCard(props);
  const game = useLiveGame(props.game) ?? props.game;
  const items = useMemo(() => buildButtonItems({ outcomes: market.outcomes, game: props.game }), [market, props.game]);
  const isEnlarged = useIsTextEnlarged();
  const isStacked = isEnlarged && items.length > 2;
  const { getPrice } = useLiveMarketPrices(items.map(({ key }) => key));
  const sides = getSides(game);
  return (
    <CardFrame
      label={[
        getGameStatusText(game),
        ...sides.map(({ team, score }) => (score === undefined ? team.name : `${team.name} ${score}`)),
      ].join(', ')}
      isCarousel={isCarousel}
      isDisabled={cardPressDisabled}
      onPress={open}
      footer={formatTraded(market.volume)}
      testID={testID}
      head={
        <>
          <View style={tw('flex-row items-center justify-between gap-x-3', isEnlarged && 'flex-wrap')}>
            <GameStatus game={game} testID={testID && `${testID}-status`} />
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={1} style={tw('shrink')}>
              {getLeagueName(game.league)}
            </Text>
          </View>
          {sides.map(({ key, team, score }) => (
            <View key={key} style={tw('flex-row items-center gap-3')}>
              <TeamBadge team={team} />
              <Text variant={TextVariant.BodyMd} numberOfLines={1} style={tw('flex-1')}>
                {team.name}
              </Text>
              <Text variant={TextVariant.BodyLg} fontWeight={FontWeight.Medium} testID={testID && `${testID}-${key}`}>
                {score}
              </Text>
            </View>
          ))}
        </>
      }
    >
      <View style={tw('gap-2', !isStacked && 'flex-row')}>
        {items.map(({ key, label, token, outcome, teamColor, variant }) => (
          <View key={key} style={isStacked ? undefined : tw('flex-1')}>
            <PriceButton
              label={label}
              price={takesBets(outcome) ? getPredictBuyPrice(token, getPrice(key)) : undefined}
              variant="neutral"
              teamColor={teamColor}
              onPress={() => press(outcome, token)}
              testID={testID && `${testID}-buy-${variant}`}
            />
          </View>
        ))}
      </View>
    </CardFrame>
  );
});

/** Renders nothing for a market without a game. */
export function PredictMarketSportCardWrapper(props: PredictMarketCardProps) {
  const { game } = props.market;
  return game ? <SportMarketCard {...props} game={game} /> : null;
}

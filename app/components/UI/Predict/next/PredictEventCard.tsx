/*
 * Draws one event of a feed as a card, choosing between a game layout and a standard one by
 * whether a game can be derived from the event. The game layout arranges the parts of GameCard,
 * which read their data from its provider; the standard one lists the first markets directly. In
 * both, pressing the content, a price or the link to more markets ends in the same onPress with
 * the event.
 */
import { useIsTextEnlarged, useTailwind } from '@nembra/design-system';
import type { NextVenueEvent, NextVenueGame } from '@nembra/predict-controller';
import { memo, useCallback } from 'react';
import { View } from 'react-native';
import { EventCard } from './EventCard';
import { GameCard } from './GameCard';
import { getEventGame } from './game';
import { PredictHomeTestIds } from './testIds';

/**
 * The card is memoized on these props by identity, so a list should pass the same onPress function
 * and event object between renders to spare the work.
 */
type Props = { event: NextVenueEvent; onPress: (event: NextVenueEvent) => void };

/**
 * Serves both the cut of the list and the count of hidden markets, which must agree.
 */
const SHOWN_MARKETS = 3;

/** An event of the second venue. Nothing can be bought there, so its prices open the event. */
export const PredictEventCard = memo(function PredictEventCard({ event, onPress }: Props) {
  const game = getEventGame(event);
  return game ? (
    <EventCardGame event={event} game={game} onPress={onPress} />
  ) : (
    <EventCardStandard event={event} onPress={onPress} />
  );
});

export function EventCardGame({ event, game, onPress }: Props & { game: NextVenueGame }) {
  const tw = useTailwind();
  // Takes no arguments, so it also serves as the order handler: the event, market and outcome
  // passed by a quote button are ignored. Being stable, it keeps the provider's memo intact.
  const open = useCallback(() => onPress(event), [event, onPress]);
  // Between the scores, an enlarged status would cover them.
  const isStacked = useIsTextEnlarged();
  // Created outside the provider but rendered inside it, which is what matters for the context. It
  // is placed in exactly one of two spots below: between the scores, or under the matchup when
  // text is enlarged.
  const status = <GameCard.StatusContent variant="featured" />;
  // The quote buttons and the footer stand beside Navigation rather than within it, so their
  // presses are not nested in the press target of the content.
  return (
    <GameCard.Provider event={event} game={game} onPress={open} onOrder={open}>
      <EventCard.Root testID={PredictHomeTestIds.event(event.venueId, event.id)}>
        <GameCard.Navigation>
          <GameCard.Matchup>
            <GameCard.FeaturedTeam selection="away" />
            <View style={tw('flex-1 flex-row items-center justify-center gap-3')}>
              <GameCard.Score selection="away" />
              {isStacked ? null : status}
              <GameCard.Score selection="home" />
            </View>
            <GameCard.FeaturedTeam selection="home" />
          </GameCard.Matchup>
          {isStacked ? status : null}
          <GameCard.ProbabilityBar />
        </GameCard.Navigation>
        <GameCard.Actions />
        <GameCard.Footer>
          <View style={tw('shrink flex-row flex-wrap items-center gap-2')}>
            <GameCard.Competition />
            <EventCard.Volume value={event.volume} testID={PredictHomeTestIds.volume(event.id)} />
          </View>
          <GameCard.MoreMarkets />
        </GameCard.Footer>
      </EventCard.Root>
    </GameCard.Provider>
  );
}

export function EventCardStandard({ event, onPress }: Props) {
  const tw = useTailwind();
  const { id, venueId, title, imageUrl, volume, markets, sports } = event;
  // Shared by the content, the outcome rows and the link to more markets.
  const open = useCallback(() => onPress(event), [event, onPress]);
  const label = sports?.competition?.label;
  return (
    <EventCard.Root testID={PredictHomeTestIds.event(venueId, id)}>
      <EventCard.Pressable
        accessibilityLabel={title}
        onPress={open}
        style={tw('min-h-11 justify-center')}
        pressedStyle={{ opacity: 0.7 }}
        testID={PredictHomeTestIds.eventContent(venueId, id)}
      >
        <EventCard.Header>
          {imageUrl ? <EventCard.Image source={imageUrl} testID={PredictHomeTestIds.image(id)} /> : null}
          <EventCard.Title>{title}</EventCard.Title>
        </EventCard.Header>
      </EventCard.Pressable>
      {markets.slice(0, SHOWN_MARKETS).map((market) => {
        // Only "Yes" is shown, with the name of the market.
        const [outcome] = market.outcomes;
        // A market without outcomes yields undefined here and gets no row. It still uses up one of
        // the three places, since the list is cut before this check.
        return outcome ? (
          <EventCard.OutcomeRow
            key={market.id}
            event={event}
            market={market}
            outcome={outcome}
            label={market.label}
            color="yes"
            onOrder={open}
            testID={PredictHomeTestIds.outcome(id, outcome.id)}
          />
        ) : null;
      })}
      <EventCard.Footer>
        <View style={tw('flex-row items-center gap-2')}>
          {label ? (
            <EventCard.MetadataTag testID={PredictHomeTestIds.category(id)}>{label}</EventCard.MetadataTag>
          ) : null}
          <EventCard.Volume value={volume} testID={PredictHomeTestIds.volume(id)} />
        </View>
        <EventCard.MoreMarkets
          count={markets.length - SHOWN_MARKETS}
          onPress={open}
          testID={PredictHomeTestIds.more(id)}
        />
      </EventCard.Footer>
    </EventCard.Root>
  );
}

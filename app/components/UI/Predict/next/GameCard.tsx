/*
 * Supplies the parts from which the card of one game is put together. The provider derives a
 * projection from the event and the game once, adds the actions and the theme colours, and shares
 * it all through a context. A caller arranges the parts inside the provider and tells them at most
 * a side, a size or a variant. Parts whose data is missing draw nothing, so a layout can include
 * them without checking first.
 */
import {
  FontWeight,
  ImageOrSvg,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import type { NextVenueEvent, NextVenueGame } from '@nembra/predict-controller';
import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { View } from 'react-native';
import { PriceButton } from '../parts/PriceButton';
import { EventCard, type OrderPress } from './EventCard';
import { createGameCardProjection, type GameCardProjection, SIDES, type Side, type StatusVariant } from './game';
import { PredictHomeTestIds } from './testIds';

export type GameCardContextValue = {
  event: NextVenueEvent;
  game: NextVenueGame;
  projection: GameCardProjection;
  /**
   * Without an order handler the quote buttons are still drawn, but pressing them does nothing.
   */
  actions: { openEvent: () => void; order?: OrderPress };
  /**
   * Theme colours used for a side whose team has no primary colour.
   */
  colors: Record<Side, string | undefined>;
};

/**
 * The default is undefined on purpose: it lets useGameCard tell a missing provider from a real
 * card.
 */
const GameCardContext = createContext<GameCardContextValue | undefined>(undefined);

/**
 * Throws rather than returning undefined, so a misplaced part fails at its first render and the
 * other parts need no check of their own.
 */
function useGameCard(): GameCardContextValue {
  const card = useContext(GameCardContext);
  if (!card) throw new Error('A part of a game card stands outside of one');
  return card;
}

/**
 * Flattens the card and the data of one side into a single object. The side's fields are spread
 * later, so they win over card fields of the same name.
 */
function useTeam(side: Side) {
  const card = useGameCard();
  return { ...card, ...card.projection.teams[side], fallbackColor: card.colors[side] };
}

type ProviderProps = {
  event: NextVenueEvent;
  game: NextVenueGame;
  onPress: () => void;
  onOrder?: OrderPress;
  children: ReactNode;
};

function Provider({ event, game, onPress, onOrder, children }: ProviderProps) {
  const themeColors = useThemeColors();
  // The two colours are taken out as plain strings so that the memo below compares them by value.
  // A new theme object with the same colours then does not rebuild the card.
  const [away, home] = [themeColors['info-default'], themeColors['success-default']];
  // A new value here renders again every part that reads the context. Callers should therefore
  // pass stable callbacks, as an inline onPress would defeat the memo on each render.
  const card = useMemo<GameCardContextValue>(
    () => ({
      event,
      game,
      projection: createGameCardProjection(event, game),
      actions: { openEvent: onPress, order: onOrder },
      colors: { away, home },
    }),
    [event, game, onPress, onOrder, away, home],
  );
  return <GameCardContext.Provider value={card}>{children}</GameCardContext.Provider>;
}

/**
 * Makes its children one press target that opens the event, announced by the event's title. Parts
 * with buttons of their own belong outside it.
 */
function Navigation({ children }: { children: ReactNode }) {
  const tw = useTailwind();
  const { event, actions } = useGameCard();
  return (
    <EventCard.Pressable
      accessibilityLabel={event.title}
      onPress={actions.openEvent}
      style={tw('gap-3')}
      pressedStyle={{ opacity: 0.7 }}
      testID={`predict-next-event-content-${event.venueId}-${event.id}`}
    >
      {children}
    </EventCard.Pressable>
  );
}

/**
 * The picture is larger than its circle, and the centred overflow is cut off: a small logo loses
 * (36 - 32) / 2 = 2 on each side, a large one (48 - 40) / 2 = 4.
 */
const LOGO_SIZES = { small: { circle: 32, picture: 36 }, large: { circle: 40, picture: 48 } };

/** The circle crops the margin of a logo. */
function TeamLogo({ selection, size = 'small' }: { selection: Side; size?: keyof typeof LOGO_SIZES }) {
  const tw = useTailwind();
  // The failed address is compared with the current one further down, so a failure counts only for
  // that logo. When the address changes, the new picture gets its own try, and the key makes it
  // mount afresh.
  const { event, team, abbreviation } = useTeam(selection);
  // The address of the failed logo: a list may reuse this component for another game.
  const [failed, setFailed] = useState<string>();
  const { circle, picture } = LOGO_SIZES[size];
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[
        tw('items-center justify-center overflow-hidden rounded-full bg-muted'),
        { width: circle, height: circle },
      ]}
    >
      {team.logoUrl && team.logoUrl !== failed ? (
        <ImageOrSvg
          key={team.logoUrl}
          src={{ uri: team.logoUrl }}
          width={picture}
          height={picture}
          imageProps={{ resizeMode: 'contain' }}
          onError={() => setFailed(team.logoUrl)}
          testID={`predict-next-game-logo-${event.id}-${selection}`}
        />
      ) : (
        <Text
          variant={TextVariant.BodyXs}
          fontWeight={FontWeight.Medium}
          testID={`predict-next-game-logo-fallback-${event.id}-${selection}`}
        >
          {abbreviation}
        </Text>
      )}
    </View>
  );
}

function FeaturedTeam({ selection }: { selection: Side }) {
  const tw = useTailwind();
  const { team } = useTeam(selection);
  return (
    <View style={tw('w-16 items-center gap-2')}>
      <TeamLogo selection={selection} size="large" />
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        color={TextColor.TextAlternative}
        numberOfLines={1}
        style={tw('text-center')}
      >
        {team.name}
      </Text>
    </View>
  );
}

function Score({ selection }: { selection: Side }) {
  const tw = useTailwind();
  // Tests the score object, not the number, so 0 is drawn while a game without scores leaves the
  // space out.
  const { score } = useGameCard().game;
  if (!score) return null;
  return (
    <Text variant={TextVariant.DisplayMd} style={tw('text-center')}>
      {score[selection]}
    </Text>
  );
}

/** The status of the game. */
function StatusContent({ variant }: { variant: StatusVariant }) {
  const tw = useTailwind();
  const { event, game, projection } = useGameCard();
  // The wording depends on the variant and comes ready from the projection; only the colour and
  // the layout are decided here.
  const { label, metadata } = projection.status[variant];
  const isFeatured = variant === 'featured';
  const isLive = game.status === 'in_progress';
  // Live wins over the variant. A scheduled game stands out only in the featured variant; a
  // finished one, or a scheduled one in another variant, gets the muted colour.
  const color = isLive
    ? TextColor.SuccessDefault
    : isFeatured && game.status === 'scheduled'
      ? TextColor.TextDefault
      : TextColor.TextAlternative;
  return (
    <View
      style={tw('shrink items-center gap-1', !isFeatured && 'flex-row')}
      testID={`predict-next-game-status-${event.id}`}
    >
      <View style={tw('flex-row items-center gap-1')}>
        {isLive ? <View style={tw('h-1.5 w-1.5 rounded-full bg-success-default')} /> : null}
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={color}>
          {label}
        </Text>
      </View>
      {metadata ? (
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={TextColor.TextAlternative}>
          {metadata}
        </Text>
      ) : null}
    </View>
  );
}

function Matchup({ children }: { children: ReactNode }) {
  const tw = useTailwind();
  const { event } = useGameCard();
  return (
    <View style={tw('min-h-20 flex-row items-center justify-between')} testID={`predict-next-game-matchup-${event.id}`}>
      {children}
    </View>
  );
}

/** The chances of both teams. */
function ProbabilityBar() {
  const tw = useTailwind();
  const { event, game, projection, colors } = useGameCard();
  const { awayProbabilityPercent } = projection;
  // Compares with undefined because 0 is a valid chance: the away part then has no width and the
  // home part fills the bar.
  if (awayProbabilityPercent === undefined) return null;
  const id = `predict-next-game-bar-${event.id}`;
  // Only the away width is set, and home takes what is left. At 62 the away part covers 62% and
  // home the other 38%, so the two fill the bar without a second percentage.
  return (
    <View aria-hidden style={tw('h-0.5 flex-row overflow-hidden rounded-full')} testID={id}>
      <View
        style={{
          width: `${awayProbabilityPercent}%`,
          backgroundColor: game.awayTeam.primaryColor ?? colors.away,
        }}
        testID={`${id}-away`}
      />
      <View
        style={[tw('flex-1'), { backgroundColor: game.homeTeam.primaryColor ?? colors.home }]}
        testID={`${id}-home`}
      />
    </View>
  );
}

function Actions() {
  const { projection } = useGameCard();
  // Keeps the order of SIDES and drops sides without a quote. A single remaining button stretches
  // over the full width, as the buttons are flex-1.
  const offered = SIDES.filter((side) => projection.teams[side].quote);
  if (offered.length === 0) return null;
  return (
    <EventCard.Actions>
      {offered.map((side) => (
        <QuoteButton key={side} selection={side} />
      ))}
    </EventCard.Actions>
  );
}

function QuoteButton({ selection }: { selection: Side }) {
  const tw = useTailwind();
  const { event, team, abbreviation, quote, actions, fallbackColor } = useTeam(selection);
  // Actions has already filtered out sides without a quote; this check also narrows the type for
  // the code below.
  if (!quote) return null;
  return (
    <View style={tw('flex-1')}>
      <PriceButton
        label={abbreviation}
        accessibilityLabel={team.name}
        price={Number(quote.outcome.askPrice)}
        variant="neutral"
        teamColor={team.primaryColor ?? fallbackColor}
        onPress={() => actions.order?.(event, quote.market, quote.outcome)}
        testID={PredictHomeTestIds.gameQuote(event.id, selection)}
      />
    </View>
  );
}

function Footer({ children }: { children: ReactNode }) {
  const { event, projection } = useGameCard();
  // Repeats the conditions of the footer's usual contents, because the footer cannot see whether
  // its children draw anything. Content of another kind needs its own condition here, or it
  // vanishes along with the rest.
  if (!event.sports?.competition?.label && !event.volume && projection.hiddenMarketCount <= 0) return null;
  return (
    <EventCard.Body style={{ marginTop: 4 }}>
      <EventCard.Footer testID={`predict-next-game-${event.id}-footer`}>{children}</EventCard.Footer>
    </EventCard.Body>
  );
}

function Competition() {
  const { event } = useGameCard();
  const label = event.sports?.competition?.label;
  if (!label) return null;
  return <EventCard.MetadataTag testID={`predict-next-game-${event.id}-competition`}>{label}</EventCard.MetadataTag>;
}

function MoreMarkets() {
  // Opens the event just as Navigation does, since the hidden markets are listed on its screen.
  const { event, projection, actions } = useGameCard();
  return (
    <EventCard.MoreMarkets
      count={projection.hiddenMarketCount}
      onPress={actions.openEvent}
      testID={`predict-next-event-more-${event.id}`}
    />
  );
}

/** The parts of a game's card. All of them read the game from the provider. */
export const GameCard = {
  Provider,
  Navigation,
  FeaturedTeam,
  Score,
  StatusContent,
  Matchup,
  ProbabilityBar,
  Actions,
  Footer,
  Competition,
  MoreMarkets,
};

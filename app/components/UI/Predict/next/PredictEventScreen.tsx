/*
 * Shows one event, found by the venue and event ids in the navigation parameters. The query's
 * result decides what stands inside the shared layout: the event with its markets, an error with a
 * retry button, or a placeholder. The layout surrounds all three, so the user can go back in any
 * state.
 */
import { Button, ButtonVariant, FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { NextVenueEvent } from '@nembra/predict-controller';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { withCurrencySign } from '~/util/amounts';
import { useParams } from '~/util/navigation/navUtils';
import { TraceName } from '~/util/trace';
import { EventLoadingHeader, EventScreenLayout, GameEventHeader, StandardEventHeader } from './EventHeaders';
import { formatAskPrice, formatMultiplier, formatVolume } from './format';
import { createGamePresentation, getEventGame } from './game';
import { useEvent } from './queries';
import { PredictEventScreenTestIds as ids } from './testIds';
import { type NextEventParams, useNextNavigation } from './useNextNavigation';
import { usePredictNextMeasurement } from './usePredictNextMeasurement';

/** An event of the second venue with all its markets. */
export function PredictEventScreen() {
  const tw = useTailwind();
  const { goBack } = useNextNavigation();
  // The title handed over by the previous screen fills the placeholder until the event arrives;
  // after that the event's own title is used. Without one the heading starts empty.
  const { venueId, eventId, title = '' } = useParams<NextEventParams>();
  const { data: event, isError, refetch } = useEvent(venueId, eventId);
  // The condition turns true once there is an event, so loading and a first failure do not meet
  // it.
  usePredictNextMeasurement({ traceName: TraceName.PredictNextEventView, conditions: [event !== undefined] });
  // Stays undefined until the event is there, and is also falsy for an event that is not a game,
  // which then gets the standard header.
  const game = event && getEventGame(event);
  // Data is checked before the error, so an event that is already loaded stays on screen when a
  // later refetch fails. The error view appears only when there is nothing to show.
  return (
    <EventScreenLayout onBack={goBack}>
      {event ? (
        <>
          {game ? (
            <GameEventHeader title={event.title} game={createGamePresentation(game)} />
          ) : (
            <StandardEventHeader event={event} />
          )}
          <Markets event={event} />
        </>
      ) : isError ? (
        <View style={tw('items-center gap-2 py-8')} testID={ids.ERROR}>
          <Text variant={TextVariant.BodyMd} style={tw('text-center')} testID={ids.ERROR_MESSAGE}>
            {strings('predict.next.event_failed')}
          </Text>
          <Button variant={ButtonVariant.Tertiary} onPress={() => void refetch()} testID={ids.RETRY}>
            {strings('predict.next.retry')}
          </Button>
        </View>
      ) : (
        <EventLoadingHeader title={title} />
      )}
    </EventScreenLayout>
  );
}

/** The prices are only displayed: the wallet places no orders at this venue. */
function Markets({ event: { markets, volume } }: { event: NextVenueEvent }) {
  const tw = useTailwind();
  // Can be empty when there is no volume to show. The filter below then drops that entry, so the
  // read-only note stands alone without a leading separator.
  const traded = formatVolume(volume);
  // Lists the markets without a limit, unlike the cards in the feed. A closed market shows a dash
  // instead of its last price, and so does an outcome whose price cannot be formatted. Each
  // outcome row is one accessible element, so its label, multiplier and price are read together.
  return (
    <View style={tw('gap-3')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {[
          traded && strings('predict.next.volume', { amount: withCurrencySign(traded) }),
          strings('predict.next.read_only'),
        ]
          .filter(Boolean)
          .join(' · ')}
      </Text>
      {markets.map(({ id, label, status, outcomes }) => (
        <View key={id} style={tw('gap-2 rounded-2xl border border-muted p-4')}>
          <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium}>
            {label}
          </Text>
          {outcomes.map((outcome) => (
            <View key={outcome.id} accessible style={tw('min-h-8 flex-row items-center gap-3')}>
              <Text variant={TextVariant.BodyMd} numberOfLines={1} style={tw('flex-1')}>
                {outcome.label}
              </Text>
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {formatMultiplier(outcome.askPrice)}
              </Text>
              <Text variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium} style={tw('w-12 text-right')}>
                {status === 'closed' ? '—' : (formatAskPrice(outcome.askPrice) ?? '—')}
              </Text>
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}

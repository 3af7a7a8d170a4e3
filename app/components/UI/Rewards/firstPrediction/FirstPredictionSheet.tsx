/*
 * Runs the offer of a prepaid first prediction, from the dashboard row to the placed order. The
 * sheet owns the state that must outlast a step: a copy of the offer, the selected order and the
 * visit with its attempt id. The splash step loads the markets and hands a selection up, and the
 * order step then confirms it through the action guard and submits it. The order status in the
 * store decides whether the member may go back, try again or only close.
 */
import {
  AvatarIcon,
  AvatarToken,
  type BottomSheetRef,
  Button,
  ButtonVariant,
  Icon,
  IconColor,
  ListItem,
  SelectableRow,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { PredictMarketRecord, PredictOutcome, PredictOutcomeToken } from '@nembra/predict-controller';
import { type FirstPredictOnUs, FIRST_PREDICT_ON_US_CMS_KEYS as KEYS } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { useQueries } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useDispatch, useSelector, useStore } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { predictQueries, usePredictActionGuard } from '~/components/UI/Predict';
import { KestlyticsEvents } from '~/core/Analytics';
import { useFirstPredictOnUsOffer } from '~/hooks/useFirstPredictOnUsOffer';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import {
  markFirstPredictionOnUsOrderConfirmed,
  markFirstPredictionOnUsOutcomeOpened,
  markFirstPredictionOnUsSkipped,
} from '~/reducers/rewards';
import type { RootState } from '~/store/types';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { formatWholeUsd } from '../campaigns/formatWholeUsd';
import { RewardsErrorBanner } from '../parts/banners';
import { interpolateFirstPredictOnUsTradeDescription } from './interpolateFirstPredictOnUsTradeDescription';
import type { FirstPredictionVisit } from './placeFirstPrediction';
import { useFirstPredictOnUsOrder } from './useFirstPredictOnUsOrder';

/**
 * The three parts are chosen together and handed on as one, so an outcome token cannot be paired
 * with another market by mistake.
 */
type SelectedOrder = { market: PredictMarketRecord; outcome: PredictOutcome; outcomeToken: PredictOutcomeToken };

/**
 * Limits how many of the offer's markets are queried, and so how many are listed. Ids beyond the
 * fifth are ignored.
 */
const MOST_MARKETS = 5;

/**
 * Offers a first prediction that the programme pays for. The member first chooses a market and an outcome, then places
 * the order.
 */
export function FirstPredictionSheet() {
  const { goBack } = useNavigation();
  const dispatch = useDispatch();
  const sheet = useRef<BottomSheetRef>(null);
  const { offer: current } = useFirstPredictOnUsOffer();
  // The placed order ends the offer, but its sheet still needs the data.
  const [kept, setKept] = useState(current);
  // Setting state during render is allowed here because the condition turns false at once. It
  // covers an offer that arrives after the sheet has opened. From then on the first offer is kept,
  // whatever the hook returns later.
  if (current && !kept) setKept(current);
  // Undefined means that the splash step is showing. Setting it moves to the order step, and Back
  // clears it again.
  const [selected, setSelected] = useState<SelectedOrder>();
  // The initializer runs once per mounted sheet, so a retry, a step back or another outcome keeps
  // the same attemptId. It has to live here: the order step is remounted for each outcome and
  // would make a new id, and a payment made under the old one would then belong to a different
  // visit.
  const [visit] = useState<FirstPredictionVisit>(() => ({ attemptId: crypto.randomUUID() }));
  const orderStatus = useSelector(({ rewards }: RootState) => rewards.firstPredictionOnUsInteraction.orderStatus);
  const close = () => sheet.current?.onCloseBottomSheet();
  // The store is read when the sheet closes, not subscribed to, so leave sees the state of that
  // moment even if it was created in an earlier render.
  const store = useStore<RootState>();
  const leave = () => {
    // However the sheet is closed, an unused offer counts as skipped.
    const { marketId } = store.getState().rewards.firstPredictionOnUsInteraction;
    if (marketId === null) dispatch(markFirstPredictionOnUsSkipped());
    goBack();
  };
  // Used by the splash step and by the rows of the order step, so a change of outcome is recorded
  // in the store just like the first choice.
  const select = (order: SelectedOrder) => {
    dispatch(markFirstPredictionOnUsOutcomeOpened({ marketId: order.market.id, outcome: order.outcomeToken.title }));
    setSelected(order);
  };
  // The content follows two values: a placeholder until an offer is kept, then the splash step
  // until something is selected, then the order step. Back clears only the selection, so the offer
  // and the visit remain for the next choice.
  return (
    <TitledSheet
      ref={sheet}
      title={strings('rewards.first_prediction.title')}
      goBack={leave}
      // The stake pays for one order. While that is pending or may still be filled, a second one would cost the
      // member.
      onBack={selected && orderStatus === null ? () => setSelected(undefined) : undefined}
      testID="first-predict-on-us"
    >
      {!kept ? (
        <Skeleton height={72} />
      ) : selected ? (
        <OrderStep
          // What was confirmed for one outcome must not continue for another.
          key={selected.outcomeToken.id}
          visit={visit}
          offer={kept}
          selectedOrder={selected}
          onSelect={select}
          onDone={close}
        />
      ) : (
        <SplashStep offer={kept} onSelect={select} onSkip={close} />
      )}
    </TitledSheet>
  );
}

/**
 * The || operator makes an empty text count as missing, so the fallback replaces it too. Without a
 * fallback the result is an empty string, never undefined.
 */
const read = ({ content }: FirstPredictOnUs, key: string, fallback = '') => content[key] || fallback;

function SplashStep({
  offer,
  onSelect,
  onSkip,
}: {
  offer: FirstPredictOnUs;
  onSelect(order: SelectedOrder): void;
  onSkip(): void;
}) {
  const tw = useTailwind();
  // One query per market lets each load or fail by itself. The results keep the order of
  // marketIds, so the list does not reshuffle as answers come in.
  const queries = useQueries({
    queries: offer.marketIds.slice(0, MOST_MARKETS).map((marketId) => predictQueries.market.options({ marketId })),
  });
  // Markets without data are left out, so those that have loaded can be chosen while others are
  // pending or have failed. The banner needs an empty list and an error from every query; its
  // button refetches them all.
  const markets = queries.flatMap(({ data }) => (data ? [data] : []));
  return (
    <View style={tw('gap-5 pb-4')}>
      <Text color={TextColor.TextAlternative}>{read(offer, KEYS.splashDescription)}</Text>
      {markets.map((market) => (
        <MarketChoice key={market.id} market={market} onSelect={onSelect} />
      ))}
      {queries.some(({ isLoading }) => isLoading) ? <Skeleton height={72} /> : null}
      {markets.length === 0 && queries.every(({ isError }) => isError) ? (
        <RewardsErrorBanner
          title={strings('rewards.first_prediction.no_markets')}
          description={strings('rewards.error.no_answer')}
          confirmButtonLabel={strings('rewards.try_again')}
          onConfirm={() => queries.forEach(({ refetch }) => void refetch())}
        />
      ) : null}
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {read(offer, KEYS.splashRegion)} {read(offer, KEYS.splashTermsApply)}
      </Text>
      <Button isFullWidth variant={ButtonVariant.Secondary} onPress={onSkip} testID="first-predict-on-us-skip">
        {read(offer, KEYS.splashSkip, strings('rewards.first_prediction.skip'))}
      </Button>
    </View>
  );
}

/** The market's first outcome that accepts orders. */
function MarketChoice({ market, onSelect }: { market: PredictMarketRecord; onSelect(order: SelectedOrder): void }) {
  const tw = useTailwind();
  // An outcome qualifies only if it accepts orders and has at least two tokens, so there is a real
  // choice to offer. Find takes the first match in the market's order, and a market without one
  // renders nothing.
  const outcome = market.outcomes.find(({ acceptingOrders, tokens }) => acceptingOrders && tokens.length > 1);
  if (!outcome) return null;
  // In a market with several outcomes the market title does not tell which one the buttons are
  // about, so the outcome's title is used. With a single outcome the market title is the question.
  const question = market.outcomes.length > 1 ? outcome.title : market.title;
  return (
    <View style={tw('gap-2')}>
      <Text>{question}</Text>
      <View style={tw('flex-row gap-3')}>
        {outcome.tokens.map((outcomeToken) => (
          <View key={outcomeToken.id} style={tw('flex-1')}>
            <Button
              isFullWidth
              size="sm"
              variant={ButtonVariant.Secondary}
              onPress={() => onSelect({ market, outcome, outcomeToken })}
              accessibilityLabel={`${question}: ${outcomeToken.title}`}
              testID={`first-predict-on-us-choice-${outcomeToken.id}`}
            >
              {outcomeToken.title}
            </Button>
          </View>
        ))}
      </View>
    </View>
  );
}

function OrderStep({
  visit,
  offer,
  selectedOrder,
  onSelect,
  onDone,
}: {
  /**
   * Belongs to the sheet and outlives this step, which is mounted anew for each outcome token.
   */
  visit: FirstPredictionVisit;
  offer: FirstPredictOnUs;
  selectedOrder: SelectedOrder;
  onSelect(order: SelectedOrder): void;
  /**
   * Called after a successful order, and by the close button once the order can no longer be
   * placed.
   */
  onDone(): void;
}) {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const navigation = useNavigation<NavigationReference>();
  // The confirm button goes through this guard, so tracking, the store update and the payment
  // start only when the guard runs the action.
  const { executeGuardedAction } = usePredictActionGuard({ navigation });
  const { submitOrder, isLoading, error } = useFirstPredictOnUsOrder({ visit });
  // A failed status is final: the confirm button gives way to a close button. An error without
  // that status can be retried. As this is read from the store and not from local state, it also
  // holds after a remount.
  const isOver = useSelector(
    ({ rewards }: RootState) => rewards.firstPredictionOnUsInteraction.orderStatus === 'failed',
  );
  const { market, outcome, outcomeToken } = selectedOrder;
  // The same template is shown here and passed along with the order, so both use the same wording.
  const tradeDescriptionTemplate = read(
    offer,
    KEYS.tradeDescription,
    strings('rewards.first_prediction.trade_description'),
  );
  // This text is for display. The order receives the plain number from offer.amountUsd.
  const amount = formatWholeUsd(offer.amountUsd);

  // Tracks the confirmation and marks it in the store before submitting, so both are recorded even
  // if the order fails. Success closes the sheet. A rejection is turned into undefined, because
  // the button discards this promise and would otherwise leave an unhandled rejection; the error
  // from the hook is what the member sees.
  const confirm = async () => {
    // The outcome is recorded by its title, not by the token id, in the same form that select uses
    // when an outcome is opened.
    const choice = { marketId: market.id, outcome: outcomeToken.title };
    const event = AnalyticsEventBuilder.createEventBuilder(KestlyticsEvents.FIRST_PREDICTION_ON_US_ORDER);
    const properties = { market_id: choice.marketId, outcome: choice.outcome, status: 'confirmed' };
    analytics.trackEvent(event.addProperties(properties).build());
    dispatch(markFirstPredictionOnUsOrderConfirmed(choice));
    // The sheet shows the failure.
    await submitOrder({
      ...selectedOrder,
      amountUsd: offer.amountUsd,
      tradeDescriptionTemplate,
      tradePlacedLabel: read(offer, KEYS.tradePlaced, strings('rewards.first_prediction.placed')),
    }).then(onDone, () => undefined);
  };
  // The rows get no handler while an order is loading or after it has failed for good. Another
  // token would remount this step in the middle of an order and lose its loading state.
  return (
    <View style={tw('gap-4 pb-4')}>
      <Text>{market.title}</Text>
      <View>
        {outcome.tokens.map((token) => (
          <OutcomeRow
            key={token.id}
            token={token}
            isSelected={token.id === outcomeToken.id}
            onPress={isLoading || isOver ? undefined : () => onSelect({ market, outcome, outcomeToken: token })}
          />
        ))}
      </View>
      <Text color={TextColor.TextAlternative}>
        {interpolateFirstPredictOnUsTradeDescription(tradeDescriptionTemplate, amount, outcomeToken.title)}
      </Text>
      {error ? (
        <RewardsErrorBanner
          title={strings(isOver ? 'rewards.first_prediction.over' : 'rewards.first_prediction.failed')}
          description={strings(
            isOver ? 'rewards.first_prediction.over_description' : 'rewards.first_prediction.failed_description',
          )}
          testID="first-predict-on-us-error"
        />
      ) : null}
      {isOver ? (
        <Button isFullWidth onPress={onDone} testID="first-predict-on-us-close">
          {strings('controls.close')}
        </Button>
      ) : (
        <Button
          isFullWidth
          isLoading={isLoading}
          onPress={() => executeGuardedAction(() => void confirm())}
          testID="first-predict-on-us-confirm"
        >
          {read(offer, KEYS.tradeConfirm, strings('rewards.first_prediction.confirm'))}
        </Button>
      )}
    </View>
  );
}

function OutcomeRow({
  token,
  isSelected,
  onPress,
}: {
  token: PredictOutcomeToken;
  isSelected: boolean;
  /**
   * Must be passed even when undefined, so the caller has to decide whether the row can be
   * pressed.
   */
  onPress: (() => void) | undefined;
}) {
  const tw = useTailwind();
  return (
    <SelectableRow isSelected={isSelected} onPress={onPress} testID={`first-predict-on-us-order-token-${token.id}`}>
      <View style={tw('min-h-12 flex-row items-center gap-3')}>
        {token.image ? <AvatarToken name={token.title} src={{ uri: token.image }} size="sm" /> : null}
        <Text numberOfLines={1} color={isSelected ? TextColor.TextDefault : TextColor.TextAlternative}>
          {token.title}
        </Text>
      </View>
    </SelectableRow>
  );
}

/** Opens the offer from the dashboard while it is valid. */
export function FirstPredictionRow() {
  const { navigate } = useNavigation<NavigationReference>();
  const { offer } = useFirstPredictOnUsOffer();
  // The row follows the live offer and goes away with it, while an open sheet continues with its
  // own copy.
  if (!offer) return null;
  const open = () =>
    navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: RouteNames.MODAL.REWARDS_FIRST_PREDICTION_SHEET });
  return (
    <ListItem
      avatar={<AvatarIcon iconName="Predictions" size="lg" />}
      title={strings('rewards.first_prediction.title')}
      titleProps={{ numberOfLines: 3 }}
      description={strings('rewards.first_prediction.stake', { amount: formatWholeUsd(offer.amountUsd) })}
      endAccessory={<Icon name="ArrowRight" color={IconColor.IconAlternative} />}
      onPress={open}
      testID="first-predict-on-us-row"
    />
  );
}

/*
 * Puts together the order book screen of the market passed in the route params. The grouped book
 * feeds both the chart and the table, and the step chosen in the sheet goes back to
 * useGroupedOrderBook, which supplies the book and its price format. The footer shows the spread,
 * plus buttons to modify or close when the account holds a position in this market. Opening the
 * step sheet is local state, while the sheets for position actions come from usePositionActions.
 */
import {
  Button,
  ButtonRow,
  Screen,
  SelectButton,
  Skeleton,
  TabEmptyState,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol, PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { formatPerpsPrice } from '~/util/perps';
import type { ShownMarket } from '../frame/usePerpsNavigation';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { usePerpsLivePositions } from '../hooks/usePerpsLiveAccount';
import { usePerpsTopOfBook } from '../hooks/usePerpsTopOfBook';
import { PerpsMarketInlineHeader } from '../market/PerpsMarketInlineHeader';
import { usePositionActions } from '../market/usePositionActions';
import { PerpsOrderBookSelectorsIDs as ids } from '../testIds';
import { PerpsOrderBookDepthChart } from './PerpsOrderBookDepthChart';
import { PerpsOrderBookTable } from './PerpsOrderBookTable';
import { PerpsProOrderBookConfigSheet, writeStep } from './PerpsProOrderBookConfigSheet';
import { useGroupedOrderBook } from './useGroupedOrderBook';

const { SOURCE, INTERACTION_TYPE } = PERPS_EVENT_VALUE;
const LEVELS = 15;
/**
 * Gives the modify and close buttons their own sources, apart from that of the screen.
 */
const SOURCES = {
  source: SOURCE.ORDER_BOOK,
  modifySource: SOURCE.ORDER_BOOK_MODIFY_BUTTON,
  closeSource: SOURCE.ORDER_BOOK_CLOSE_BUTTON,
};

/** The order book of one market. */
export function PerpsOrderBookView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { market } = useParams<{ market: ShownMarket }>();
  const { symbol } = market;
  const ticker = getPerpsDisplaySymbol(symbol);
  const { track } = usePerpsAnalyticsTracker();
  // A book takes precedence over hasFailed in the render below, so the failure text appears only
  // when there is no book to show. With neither, skeletons stand in. The grouping button needs a
  // step, so it stays hidden until there is one.
  const { book, hasFailed, step, steps, setStep, format } = useGroupedOrderBook(symbol, LEVELS);
  const [isChoosing, setChoosing] = useState(false);
  // Undefined when no live position has this symbol, which also removes the footer buttons.
  const position = usePerpsLivePositions({ throttleMs: 500 }).positions.find((one) => one.symbol === symbol);
  // Called whether or not there is a position, because hooks must run in the same order on every
  // render. The returned sheets have to be rendered too, which happens at the end of the view.
  const { getActions, sheets } = usePositionActions(SOURCES);
  const actions = position && getActions(position);
  // Runs when the sheet reports a choice. The event records a tap and the market, but not the
  // step.
  const applyGrouping = (next: number) => {
    setStep(next);
    track(KestlyticsEvents.PERPS_UI_INTERACTION, {
      [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: INTERACTION_TYPE.TAP,
      [PERPS_EVENT_PROPERTY.ASSET]: symbol,
    });
  };

  return (
    <View style={tw('flex-1')}>
      <Screen
        testID={ids.CONTAINER}
        header={
          <PerpsMarketInlineHeader
            market={market}
            title={strings('perps.order_book.title', { market: ticker })}
            onBack={goBack}
            endAccessory={
              step ? (
                <SelectButton
                  onPress={() => setChoosing(true)}
                  accessibilityLabel={strings('perps.order_book.step')}
                  testID={ids.GROUPING_BUTTON}
                >
                  {writeStep(step)}
                </SelectButton>
              ) : null
            }
          />
        }
        footer={
          <>
            <SpreadLine symbol={symbol} />
            {actions ? (
              <ButtonRow>
                <Button isFullWidth variant="secondary" onPress={actions.onModifyPress} testID={ids.MODIFY_BUTTON}>
                  {strings('perps.position.modify')}
                </Button>
                <Button isFullWidth onPress={actions.onClosePress} testID={ids.CLOSE_BUTTON}>
                  {strings('perps.position.close')}
                </Button>
              </ButtonRow>
            ) : null}
          </>
        }
      >
        {book ? (
          <>
            <PerpsOrderBookDepthChart book={book} format={format} />
            <PerpsOrderBookTable book={book} format={format} ticker={ticker} />
          </>
        ) : hasFailed ? (
          <View style={tw('flex-1 items-center justify-center')}>
            <TabEmptyState description={strings('perps.order_book.failed')} />
          </View>
        ) : (
          <View style={tw('gap-4 py-4')} aria-busy>
            <Skeleton height={192} width="100%" />
            <Skeleton height={480} width="100%" />
          </View>
        )}
      </Screen>
      {isChoosing ? (
        <PerpsProOrderBookConfigSheet
          steps={steps}
          step={step}
          onChoose={applyGrouping}
          onClose={() => setChoosing(false)}
        />
      ) : null}
      {sheets}
    </View>
  );
}

/**
 * Reads the best prices by itself, so their updates re-render this line rather than the whole
 * screen. The figures come from the top of the book and not from the grouped levels, so the chosen
 * step doesn't enter into them.
 */
function SpreadLine({ symbol }: { symbol: string }) {
  const tw = useTailwind();
  const top = usePerpsTopOfBook({ symbol });
  // A missing price becomes NaN, which fails the comparison below just as 0 does. Both prices are
  // needed for a spread.
  const [bid, ask] = [Number(top?.bestBid), Number(top?.bestAsk)];
  const isKnown = bid > 0 && ask > 0;
  // The container keeps its minimum height without prices, so the footer doesn't jump when they
  // arrive. Rounding to five significant digits removes floating-point noise: a bid of 1 and an
  // ask of 1.1 differ by 0.10000000000000009, which becomes 0.1, around a middle price of 1.05.
  return (
    <View style={tw('min-h-6 flex-row justify-center gap-2')} testID={ids.SPREAD}>
      {isKnown ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('perps.order_book.spread_line', {
            spread: formatPerpsPrice(Number((ask - bid).toPrecision(5))),
            price: formatPerpsPrice((bid + ask) / 2),
          })}
        </Text>
      ) : null}
    </View>
  );
}

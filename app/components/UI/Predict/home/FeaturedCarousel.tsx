/*
 * Shows featured markets in a carousel of cards with live prices and buy buttons.
 * `FeaturedCarousel` reads the markets, cuts them to the limit and handles loading and empty
 * results; each `FeaturedCard` then derives its choices and requests their live prices. The head
 * of a card uses middle prices, while the buttons use buying prices, so the two can differ. The
 * payout under a button is based on the price that the button shows.
 */
import {
  FontWeight,
  ProgressRuler,
  Text,
  TextColor,
  TextVariant,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import {
  formatPercentage,
  getPredictBuyPrice,
  getPredictMidPrice,
  isValidPrice,
  PredictEventValues,
  type PredictMarketRecord,
} from '@nembra/predict-controller';
import { useQuery } from '@tanstack/react-query';
import { memo, useMemo } from 'react';
import { View } from 'react-native';
import { getLocaleLanguageCode, strings } from '~/locales/i18n';
import { getIntlDateTimeFormatter } from '~/util/intl';
import { CardFrame } from '../cards/CardFrame';
import { PredictMarketCardSkeleton } from '../cards/PredictMarketCardSkeleton';
import { useMarketCard } from '../cards/useMarketCard';
import { takesBets } from '../entry/useBuyPress';
import { Carousel } from '../parts/Carousel';
import { ChoiceRuler, useChoiceColors } from '../parts/ChoiceRuler';
import { formatTraded } from '../parts/formatTraded';
import { getGameStatusText, isGameLive } from '../parts/GameStatus';
import { PredictPicture } from '../parts/PredictPicture';
import { PriceButton } from '../parts/PriceButton';
import { predictFeaturedCarouselOptions } from '../queries/predictQueries';
import { useLiveGame } from '../queries/useLiveGame';
import { useLiveMarketPrices } from '../queries/useLiveMarketPrices';
import { getFeaturedChoices } from './choices';
import { getPayoutDisplay, getStakeDisplay, getTimeRemaining } from './featured';

export const FEATURED_CAROUSEL_TEST_IDS = {
  CONTAINER: 'featured-carousel-container',
  FLASH_LIST: 'featured-carousel-flash-list',
  PAGINATION_DOTS: 'featured-carousel-pagination-dots',
  SKELETON: 'featured-carousel-skeleton',
  // These are functions because several cards are mounted at once; the market ID, and the choice's
  // key where needed, tell their parts apart.
  CARD: (marketId: string) => `featured-carousel-card-${marketId}`,
  CARD_TITLE: (marketId: string) => `featured-carousel-card-title-${marketId}`,
  CARD_OUTCOME: (marketId: string, key: string) => `featured-carousel-card-${marketId}-outcome-${key}`,
  CARD_BUY_BUTTON: (marketId: string, key: string) => `featured-carousel-card-${marketId}-buy-${key}`,
  CARD_FOOTER: (marketId: string) => `featured-carousel-card-footer-${marketId}`,
};
const ids = FEATURED_CAROUSEL_TEST_IDS;
/**
 * Used both for the placeholder and as the carousel's minimum height, so that the content below
 * moves little when the markets arrive.
 */
const HEIGHT = 264;

/** The markets that the venue features. Hidden when there are none. */
export function FeaturedCarousel({ limit }: { limit?: number }) {
  const tw = useTailwind();
  const { data, isLoading } = useQuery(predictFeaturedCarouselOptions());
  // A missing limit keeps the whole list, because `slice(0, undefined)` runs to the end. With a
  // limit of 5, eight markets become the first five.
  const markets = useMemo(() => (data ?? []).slice(0, limit), [data, limit]);
  if (isLoading) {
    return (
      <View style={[tw('mb-6'), { height: HEIGHT }]} testID={ids.SKELETON}>
        <PredictMarketCardSkeleton isCarousel />
      </View>
    );
  }
  // A query that failed without data ends here too, as its list is empty; the home then shows no
  // error for this section.
  if (markets.length === 0) return null;
  return (
    <View style={tw('pb-6')} testID={ids.CONTAINER}>
      <Carousel
        data={markets}
        keyExtractor={({ id }) => id}
        renderItem={(market) => <FeaturedCard market={market} />}
        minHeight={HEIGHT}
        testID={ids.FLASH_LIST}
        dotsTestID={ids.PAGINATION_DOTS}
      />
    </View>
  );
}

/**
 * With `memo`, a render of the carousel does not render a card again while its market is the same
 * object. Live changes reach the card through its own hooks.
 */
const FeaturedCard = memo(function FeaturedCard({ market }: { market: PredictMarketRecord }) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const { id, title, image, volume, outcomes } = market;
  const { open, press } = useMarketCard({ market, entryPoint: PredictEventValues.ENTRY_POINT.CAROUSEL });
  // The footer takes its time or status from this live game. `choices` only asks whether
  // `market.game` exists, so a change in the live game does not rebuild them.
  const game = useLiveGame(market.game);
  const colors = useChoiceColors();
  // Neutral choices in a market without a game have no team, so they get a colour by position. It
  // is stored as `teamColor`, which gives the ruler's segment and the button of a choice the same
  // colour. The other choices keep what `getFeaturedChoices` set.
  const choices = useMemo(
    () =>
      getFeaturedChoices(market).map((choice, index) =>
        choice.variant === 'neutral' && !market.game ? { ...choice, teamColor: colors[index] } : choice,
      ),
    [market, colors],
  );
  // A choice's key also identifies its live price, so the lookups below have to use the same key.
  const { getPrice } = useLiveMarketPrices(choices.map(({ key }) => key));
  const isYesOrNo = choices[0]?.variant === 'yes';
  // Only a yes-or-no market has a single chance to show, that of its first choice. Otherwise, or
  // if there is no middle price, this stays undefined and the head shows a ruler of all choices
  // instead of a percentage. The assertion on `choices[0]` holds because `isYesOrNo` is true only
  // if that choice exists.
  const chance = isYesOrNo ? getPredictMidPrice(choices[0]?.token, getPrice(choices[0]!.key)) : undefined;
  const timeLeft = game && isGameLive(game) ? getTimeRemaining(game) : undefined;
  // There are three cases: a live game with a known remaining time shows that time, any other game
  // shows its status, and a market without a game shows its end date.
  const when = game
    ? timeLeft
      ? strings('predict.card.time_left', { time: timeLeft })
      : getGameStatusText(game)
    : describeEnd(market);
  return (
    <CardFrame
      isCarousel
      label={title}
      onPress={open}
      testID={ids.CARD(id)}
      head={
        <>
          <View style={tw('flex-row items-start gap-3')}>
            <PredictPicture image={image || outcomes[0]?.image} size={48} />
            <Text
              variant={TextVariant.HeadingSm}
              numberOfLines={isEnlarged ? 4 : 2}
              style={tw('flex-1')}
              testID={ids.CARD_TITLE(id)}
            >
              {title}
            </Text>
            {chance === undefined ? null : (
              <View style={tw('items-end')}>
                <Text variant={TextVariant.HeadingSm}>{formatPercentage(chance * 100, { truncate: true })}</Text>
                <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                  {strings('predict.card.chance')}
                </Text>
              </View>
            )}
          </View>
          {chance === undefined ? (
            <ChoiceRuler
              choices={choices.map(({ key, token, teamColor: color }) => ({
                chance: getPredictMidPrice(token, getPrice(key)) ?? 0,
                color,
              }))}
            />
          ) : (
            <ProgressRuler progress={chance} fields={2} ticksPerField={25} isDecoration />
          )}
        </>
      }
    >
      <View style={tw(isEnlarged ? 'gap-3' : 'flex-row gap-2')}>
        {choices.map(({ key, label, token, outcome, variant, teamColor }) => {
          // An outcome that takes no bets gets no price, even if a live one is known. The payout
          // row is tied to the same value and appears only if it is valid.
          const price = takesBets(outcome) ? getPredictBuyPrice(token, getPrice(key)) : undefined;
          return (
            <View key={key} style={tw('gap-2', !isEnlarged && 'flex-1')} testID={ids.CARD_OUTCOME(id, key)}>
              <PriceButton
                label={label}
                price={price}
                variant={variant}
                teamColor={teamColor}
                onPress={() => press(outcome, token)}
                testID={ids.CARD_BUY_BUTTON(id, key)}
              />
              {isValidPrice(price) ? <FeaturedCarouselPayoutRow price={price} isShort={choices.length > 2} /> : null}
            </View>
          );
        })}
      </View>
      <View style={tw('flex-row flex-wrap items-center justify-between gap-x-3')} testID={ids.CARD_FOOTER(id)}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {formatTraded(volume)}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={1} style={tw('shrink')}>
          {when}
        </Text>
      </View>
    </CardFrame>
  );
});

/** What the example stake would pay. With three buttons there is no space to show the stake itself. */
export function FeaturedCarouselPayoutRow({ price, isShort }: { price: number; isShort?: boolean }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center justify-center gap-1')}>
      {isShort ? null : (
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={TextColor.TextAlternative}>
          {`${getStakeDisplay()} \u2192`}
        </Text>
      )}
      <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={TextColor.SuccessDefault}>
        {getPayoutDisplay(price)}
      </Text>
    </View>
  );
}

function describeEnd({ endDate }: PredictMarketRecord): string {
  const end = Date.parse(endDate ?? '');
  // `Date.parse` reports an unreadable date as `NaN`, and formatting that would throw a
  // `RangeError` during the render. The footer goes without an end date instead.
  if (Number.isNaN(end)) return '';
  const options = { month: 'short', day: 'numeric', year: 'numeric' } as const;
  return strings('predict.card.ends', { date: getIntlDateTimeFormatter(getLocaleLanguageCode(), options).format(end) });
}

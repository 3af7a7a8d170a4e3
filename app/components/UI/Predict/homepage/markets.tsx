/*
 * Draws one market as a list row or as a carousel tile, along with the placeholders shown while
 * data loads. Both variants take their headline figure from the same search for the most probable
 * outcome and open the details through the same hook, which passes the experiment on for
 * attribution. Prices come from the market record itself, and nothing here subscribes to updates.
 */
import {
  FontWeight,
  ListItem,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { getPredictMidPrice, type PredictMarketRecord } from '@nembra/predict-controller';
import { formatPercent } from '@nembra/primitives';
import { memo } from 'react';
import { View } from 'react-native';
import type { PredictEntryPoint } from '../entry/entryPoint';
import { type PredictOrigin, presentOrigin } from '../entry/previewSheet';
import { usePredictNavigation } from '../frame/usePredictNavigation';
import { formatTraded } from '../parts/formatTraded';
import { PredictPicture } from '../parts/PredictPicture';

type MarketProps = { market: PredictMarketRecord; entryPoint: PredictEntryPoint } & Pick<
  PredictOrigin,
  'transactionActiveAbTests'
>;

/** The likeliest outcome and its chance, as old as the list. */
function findFavourite({ outcomes }: PredictMarketRecord): { name: string; chance: string } | undefined {
  // A market with a single outcome is named after that outcome's first token. With several
  // outcomes, the group title or else the title tells them apart.
  const isQuestion = outcomes.length === 1;
  // An outcome without a price is dropped. If none has a price the result is undefined: the row
  // then shows no chance, and the tile shows the traded volume instead of a name.
  const chances = outcomes.flatMap(({ title, groupItemTitle, tokens: [first] }) => {
    const price = getPredictMidPrice(first);
    const name = (isQuestion && first?.title) || groupItemTitle || title;
    return price === undefined ? [] : [{ name, price }];
  });
  // Sorting in place is harmless to the market, because flatMap has built a new array. Outcomes
  // with equal prices keep their order.
  const [best] = chances.sort((one, other) => other.price - one.price);
  // Prices are fractions of one. For 0.52, 0.31 and 0.17 the first is taken, and 0.52 * 100 gives
  // 52 for formatPercent.
  return best && { name: best.name, chance: formatPercent(Math.round(best.price * 100)) };
}

/**
 * A hook that returns the press handler. Both components call it inside their JSX, which is
 * allowed because they have no earlier return and so reach it in each render.
 */
function useOpenMarket({ market, entryPoint, transactionActiveAbTests }: MarketProps) {
  const { navigateToMarketDetails } = usePredictNavigation();
  const { id: marketId, title, image } = market;
  const origin = presentOrigin({ transactionActiveAbTests });
  return () => navigateToMarketDetails({ marketId, entryPoint, title, image, ...origin }, { throughRoot: true });
}

/** A market in a row. */
export const HomepagePredictMarketRow = memo(function HomepagePredictMarketRow(props: MarketProps) {
  const { id, title, image, volume } = props.market;
  const favourite = findFavourite(props.market);
  return (
    <ListItem
      avatar={<PredictPicture image={image} />}
      title={title}
      titleProps={{ numberOfLines: 2 }}
      description={formatTraded(volume)}
      value={favourite?.chance}
      subvalue={favourite?.name}
      onPress={useOpenMarket(props)}
      testID={`homepage-predict-market-${id}`}
    />
  );
});

/** Space for a question of three lines. */
const TILE = { width: 220, minHeight: 144 };

/** A market in a horizontal list. */
export const HomepagePredictMarketTile = memo(function HomepagePredictMarketTile(props: MarketProps) {
  const tw = useTailwind();
  const { id, title, image, volume } = props.market;
  // Undefined when no outcome has a price, so both the name and the chance below need a fallback.
  const favourite = findFavourite(props.market);
  return (
    <Touchable
      onPress={useOpenMarket(props)}
      style={[tw('justify-between gap-3 rounded-2xl bg-section p-4'), TILE]}
      pressedStyle={tw('opacity-50')}
      testID={`homepage-predict-tile-${id}`}
    >
      <View style={tw('flex-row items-start gap-3')}>
        <PredictPicture image={image} size={32} />
        <Text fontWeight={FontWeight.Medium} numberOfLines={3} style={tw('flex-1')}>
          {title}
        </Text>
      </View>
      <View style={tw('flex-row items-end justify-between gap-3')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={1} style={tw('shrink')}>
          {favourite?.name ?? formatTraded(volume)}
        </Text>
        {favourite ? <Text variant={TextVariant.HeadingSm}>{favourite.chance}</Text> : null}
      </View>
    </Touchable>
  );
});

/**
 * Uses the size of a real tile, so the carousel does not jump when markets replace the
 * placeholders.
 */
export const HomepagePredictTileSkeleton = () => (
  <Skeleton width={TILE.width} height={TILE.minHeight} twClassName="rounded-2xl" />
);

/** The placeholder of a position. */
export function PredictPositionRowSkeleton() {
  // Also stands in for the market rows of the discovery list while that is loading.
  const tw = useTailwind();
  return (
    <View style={tw('min-h-18 flex-row items-center gap-4 py-2')}>
      <Skeleton width={40} height={40} />
      <View style={tw('flex-1 gap-2')}>
        <Skeleton width={180} height={18} />
        <Skeleton width={120} height={14} />
      </View>
    </View>
  );
}

/*
 * Lays out the token's avatar, title, place, stats and address from values that the caller has
 * already formatted. Two views are nested: the outer one draws the rounded frame seen on the
 * screen, and the inner one carries the ref from which the caller takes the picture. Anything that
 * should appear in the picture must therefore be inside the inner view. The stats become tiles
 * with fixed colours.
 */
import { FontFamily, FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { Ref } from 'react';
import { View } from 'react-native';
import { TokenAvatar } from '~/components/UI/Tokens';
import { NO_FIGURE } from '../price/formatTokenPrice';
import { TokenOverviewSelectorsIDs as ids } from '../testIds';
import type { Token } from '../useToken';

/**
 * A null value means unknown, and its tile shows a placeholder instead of disappearing. The key
 * must be unique among the stats, because it serves as the React key and as the end of the tile's
 * test ID.
 */
export type ShareStat = { key: string; label: string; value: string | null };

export type ShareTokenCardProps = {
  /**
   * Points at the inner view. That view is marked `collapsable={false}`, since Android may
   * otherwise flatten a view that only does layout, and there would be no native view to capture.
   */
  ref?: Ref<View>;
  token: Token;
  /**
   * Overrides the token's own name in the avatar too, so a nameless token gets the same fallback
   * in both places.
   */
  title: string;
  place: string;
  /**
   * Null leaves out the address row.
   */
  address: string | null;
  stats: ShareStat[];
};

/** The same colours in light and dark mode, because others see the image. */
const TILE = { ground: '#171717', label: '#9A9A9A', value: '#FFFFFF' };
/** With larger text a figure would be cut, and "$300.00B" would read as "$300". */
const TILE_TEXT_SCALE = 1.2;

/** The card that is shared about a token. It contains nothing about the user. */
export function ShareTokenCard({ ref, token, title, place, address, stats }: ShareTokenCardProps) {
  const tw = useTailwind();
  return (
    <View style={tw('rounded-2xl border border-muted bg-default p-1')}>
      {/* The image has square corners, and needs its own background and margin. */}
      <View ref={ref} collapsable={false} style={tw('gap-4 bg-default p-3')} testID={ids.SHARE_CARD}>
        <View style={tw('flex-row items-center gap-4')}>
          <TokenAvatar {...token} name={title} />
          <View style={tw('flex-1')}>
            <Text fontWeight={FontWeight.Medium} numberOfLines={2}>
              {title}
            </Text>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {place}
            </Text>
          </View>
        </View>
        <View style={tw('flex-row flex-wrap gap-2')}>
          {stats.map(({ key, ...stat }) => (
            <StatTile key={key} {...stat} testID={`${ids.SHARE_STAT}${key}`} />
          ))}
        </View>
        {address ? (
          <Text variant={TextVariant.BodyXs} fontFamily={FontFamily.Mono} color={TextColor.TextAlternative}>
            {address}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

/**
 * With a basis of 40% and room to grow, two tiles share a row and a third wraps, so four stats
 * form two rows of two. A long value first shrinks to as little as 75% of its size before it is
 * cut.
 */
function StatTile({ label, value, testID }: Omit<ShareStat, 'key'> & { testID: string }) {
  const tw = useTailwind();
  return (
    <View
      style={[tw('grow gap-1 rounded-xl px-4 py-3'), { flexBasis: '40%', backgroundColor: TILE.ground }]}
      testID={testID}
    >
      <Text
        variant={TextVariant.BodyXs}
        fontWeight={FontWeight.Medium}
        maxFontSizeMultiplier={TILE_TEXT_SCALE}
        style={{ color: TILE.label }}
      >
        {label}
      </Text>
      <Text
        fontWeight={FontWeight.Bold}
        numberOfLines={1}
        maxFontSizeMultiplier={TILE_TEXT_SCALE}
        adjustsFontSizeToFit
        minimumFontScale={0.75}
        style={{ color: TILE.value }}
      >
        {value ?? NO_FIGURE}
      </Text>
    </View>
  );
}

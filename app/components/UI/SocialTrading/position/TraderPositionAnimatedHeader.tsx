/*
 * Draws the top bar of a position, where two layers share the same space and cross-fade as the
 * page scrolls. The resting layer holds the trader's picture, and the compact one holds the
 * symbol, perps badge, percent change and header stat. The scroll hook supplies both a progress
 * value that drives the animation and a boolean that decides which layer takes touches and is
 * exposed to screen readers. Without a position only the back button remains.
 */
import { FontWeight, HeaderStandard, Tag, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { getPerpsDisplaySymbol } from '@nembra/perps-controller';
import type { Position } from '@nembra/social-controllers';
import { View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { locale, strings } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { colorOfGain } from '../profile/PositionRow';
import { TraderPositionViewSelectorsIDs as ids } from '../testIds';
import { formatPercent } from '../utils/formatters';
import { isPerpPosition } from '../utils/positions';
import { TraderPictureLink } from './TraderLink';
import { TraderHeaderStat } from './TraderTokenInfoRow';
import { COMPACT_TITLE_ENTER_OFFSET_PX, type usePositionScroll } from './usePositionScroll';

type Props = {
  /**
   * Typed from the hook's return value, so the header and the scroll logic can't drift apart
   * unnoticed.
   */
  scroll: ReturnType<typeof usePositionScroll>;
  position?: Position;
  currentPrice?: number;
  pricePercentChange?: number;
  onBack: () => void;
  onTrader: () => void;
};

/** The bar shows the trader's name, and the token's once that has scrolled away. */
export function TraderPositionAnimatedHeader({
  scroll: { compactTokenProgress, isTokenHeaderActive },
  position,
  currentPrice,
  pricePercentChange,
  onBack,
  onTrader,
}: Props) {
  const tw = useTailwind();
  // Fades the picture out while moving it down. At progress 0.25 its opacity is 0.75 and it has
  // moved a quarter of the offset.
  const resting = useAnimatedStyle(() => {
    const progress = compactTokenProgress.value;
    return { opacity: 1 - progress, transform: [{ translateY: progress * COMPACT_TITLE_ENTER_OFFSET_PX }] };
  }, []);
  // The mirror image of the resting style: at progress 0.25 the opacity is 0.25 and three quarters
  // of the offset are left, so the layer rises into place and sits at zero offset when progress
  // reaches 1. The empty dependency list relies on the scroll hook handing over the same shared
  // value on each render.
  const compact = useAnimatedStyle(() => {
    const progress = compactTokenProgress.value;
    return { opacity: progress, transform: [{ translateY: (1 - progress) * COMPACT_TITLE_ENTER_OFFSET_PX }] };
  }, []);
  // A layer at opacity 0 is still mounted, so a screen reader could reach it. These props take the
  // inactive layer and its children out of the accessibility tree; importantForAccessibility is
  // the Android part.
  const hidden = { 'aria-hidden': true, importantForAccessibility: 'no-hide-descendants' } as const;
  return (
    <HeaderStandard onBack={onBack} backButtonProps={{ testID: ids.BACK_BUTTON }} testID={ids.HEADER}>
      <View style={tw('flex-1 justify-center')}>
        {position ? (
          <>
            <Animated.View
              style={resting}
              pointerEvents={isTokenHeaderActive ? 'none' : 'auto'}
              {...(isTokenHeaderActive && hidden)}
            >
              <TraderPictureLink trader={position.trader} onPress={onTrader} testID={ids.HEADER_COMPACT_TRADER_LINK} />
            </Animated.View>
            <Animated.View
              style={[tw('absolute inset-0 flex-row items-center gap-2'), compact]}
              pointerEvents="none"
              {...(!isTokenHeaderActive && hidden)}
            >
              <View style={tw('flex-1')}>
                <View style={tw('flex-row items-center gap-2')}>
                  <Text
                    fontWeight={FontWeight.Medium}
                    numberOfLines={1}
                    twClassName="shrink"
                    testID={ids.HEADER_COMPACT_TOKEN_SYMBOL}
                  >
                    {isPerpPosition(position) ? getPerpsDisplaySymbol(position.tokenSymbol) : position.tokenSymbol}
                  </Text>
                  <PerpBadges position={position} />
                </View>
                <Text
                  variant={TextVariant.BodySm}
                  color={colorOfGain(pricePercentChange)}
                  testID={ids.HEADER_COMPACT_TOKEN_CHANGE}
                >
                  {formatPercent(pricePercentChange)}
                </Text>
              </View>
              <View testID={ids.COMPACT_TOKEN_STATS}>
                <TraderHeaderStat position={position} currentPrice={currentPrice} />
              </View>
            </Animated.View>
          </>
        ) : null}
      </View>
    </HeaderStandard>
  );
}

function PerpBadges({ position: { perpLeverage, perpPositionType } }: { position: Position }) {
  // The type also forms the end of the translation key below, so without it there is nothing to
  // show.
  if (!perpPositionType) return null;
  // Rounds to one decimal, and the trip through Number drops a trailing zero: 10 becomes "10.0"
  // and then "10x ", while 12.34 becomes "12.3x " before the locale's decimal mark is applied.
  // Missing or zero leverage leaves just the position type.
  const leverage = perpLeverage ? `${withDecimalMark(locale, String(Number(perpLeverage.toFixed(1))))}x ` : '';
  return (
    <View testID={ids.HEADER_COMPACT_PERP_BADGES}>
      <Tag textProps={{ color: TextColor.TextAlternative }}>
        {leverage + strings(`social_leaderboard.profile.${perpPositionType}`)}
      </Tag>
    </View>
  );
}

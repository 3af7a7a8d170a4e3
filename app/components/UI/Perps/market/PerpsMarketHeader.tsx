import {
  AnimationDuration,
  ButtonIcon,
  FontWeight,
  Icon,
  IconSize,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useControlWords,
  useIsTextEnlarged,
  useOneLine,
  useTailwind,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol, PERPS_COLLATERAL_SYMBOL } from '@nembra/perps-controller';
import type { ReactNode } from 'react';
import { useWindowDimensions, View } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { strings } from '~/locales/i18n';
import { usePerpsNavigation } from '../frame/usePerpsNavigation';
import { WatchStar } from '../markets/WatchStar';
import { LivePriceHeader, type LivePriceHeaderProps } from '../parts/LivePrice';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';
import { PerpsModeToggle } from '../pro/PerpsModeToggle';
import {
  PerpsMarketHeaderSelectorsIDs as lite,
  PerpsMarketDetailsViewSelectorsIDs as liteView,
  PerpsProMarketViewSelectorsIDs as pro,
} from '../testIds';

export const PERPS_MARKET_HEADER_HEIGHT = 64;
const COMPACT_PRICE_ENTER_OFFSET_PX = 8;
const ROOM_FOR_LOGO = 400;

export type PerpsMarketHeaderTestIDs = {
  container: string;
  backButton: string;
  assetIcon: string;
  assetName: string;
  subtitle: string;
  marketListButton: string;
  headerPrice: string;
  headerPriceChange: string;
  favoriteButton: string;
  walletButton?: string;
};

export const createLiteMarketHeaderTestIDs = (): PerpsMarketHeaderTestIDs => ({
  container: liteView.HEADER,
  backButton: lite.BACK_BUTTON,
  assetIcon: lite.ASSET_ICON,
  assetName: lite.ASSET_NAME,
  subtitle: lite.SUBTITLE,
  marketListButton: lite.MARKET_LIST_BUTTON,
  headerPrice: lite.COMPACT_PRICE,
  headerPriceChange: lite.COMPACT_PRICE_CHANGE,
  favoriteButton: lite.FAVORITE_BUTTON,
});

export const createProMarketHeaderTestIDs = (): PerpsMarketHeaderTestIDs => ({
  container: pro.HEADER,
  backButton: pro.HEADER_BACK_BUTTON,
  assetIcon: pro.HEADER_ASSET_ICON,
  assetName: pro.HEADER_SYMBOL,
  subtitle: pro.HEADER_SUBTITLE,
  marketListButton: pro.HEADER_MARKET_LIST_BUTTON,
  headerPrice: pro.HEADER_PRICE,
  headerPriceChange: pro.HEADER_PRICE_CHANGE,
  walletButton: pro.HEADER_WALLET_BUTTON,
  favoriteButton: pro.HEADER_FAVORITE_BUTTON,
});

export type PerpsMarketHeaderProps = {
  symbol: string;
  name: string;
  testIDs: PerpsMarketHeaderTestIDs;
  /** The scroll offset, and the height of the large price, which is 0 until measured. */
  scrollYSv: SharedValue<number>;
  priceSectionHeightSv: SharedValue<number>;
  onBack: () => void;
  onOpenMarketList: () => void;
  /** The small price that replaces the subtitle once the large price has scrolled away. */
  compactPrice: ReactNode;
};

/** The market's name, a button to change the market, and the watchlist star. */
export function PerpsMarketHeader({
  symbol,
  name,
  testIDs,
  scrollYSv,
  priceSectionHeightSv,
  onBack,
  onOpenMarketList,
  compactPrice,
}: PerpsMarketHeaderProps) {
  const tw = useTailwind();
  const words = useControlWords();
  const { navigateToHome } = usePerpsNavigation();
  const numberOfLines = useOneLine();
  const isEnlarged = useIsTextEnlarged();
  const { width } = useWindowDimensions();
  // On narrow screens the logo is left out in favour of the name.
  const hasLogo = !isEnlarged && width >= ROOM_FOR_LOGO;
  const compactProgress = useSharedValue(0);
  useAnimatedReaction(
    () => priceSectionHeightSv.value > 0 && scrollYSv.value >= priceSectionHeightSv.value,
    (isCompact, wasCompact) => {
      if (isCompact === wasCompact) return;
      compactProgress.value = withTiming(isCompact ? 1 : 0, { duration: AnimationDuration.Fast });
    },
    [],
  );
  const subtitleStyle = useAnimatedStyle(
    () => ({
      opacity: 1 - compactProgress.value,
      transform: [{ translateY: compactProgress.value * COMPACT_PRICE_ENTER_OFFSET_PX }],
    }),
    [],
  );
  const priceStyle = useAnimatedStyle(
    () => ({
      opacity: compactProgress.value,
      transform: [{ translateY: (1 - compactProgress.value) * COMPACT_PRICE_ENTER_OFFSET_PX }],
    }),
    [],
  );

  return (
    <View
      // Taller than other headers; the negative margin keeps the content below at the same height.
      style={[
        tw('-my-1 flex-row items-center pl-6 pr-4', hasLogo ? 'gap-2' : 'gap-1'),
        { minHeight: PERPS_MARKET_HEADER_HEIGHT },
      ]}
      testID={testIDs.container}
    >
      <ButtonIcon
        iconName="Arrow2Left"
        accessibilityLabel={words.back}
        onPress={onBack}
        twClassName="-ml-2"
        testID={testIDs.backButton}
      />
      {hasLogo ? <PerpsAssetLogo symbol={symbol} size={32} testID={testIDs.assetIcon} /> : null}
      <Touchable
        onPress={onOpenMarketList}
        accessibilityLabel={strings('perps.market_details.choose_market', { market: name })}
        style={tw('min-h-11 flex-1 justify-center rounded-lg')}
        testID={testIDs.marketListButton}
      >
        <View style={tw('flex-row items-center gap-1')}>
          <Text
            fontWeight={FontWeight.Medium}
            numberOfLines={numberOfLines}
            maxFontSizeMultiplier={1.5}
            style={{ flexShrink: 1 }}
            testID={testIDs.assetName}
          >
            {name}
          </Text>
          <Icon name="ArrowDown" size={IconSize.Sm} color="icon-alternative" />
        </View>
        <View>
          <Animated.View style={subtitleStyle}>
            <PerpsMarketIdentitySubtitle symbol={symbol} testID={testIDs.subtitle} />
          </Animated.View>
          <Animated.View style={[tw('absolute inset-0'), priceStyle]} pointerEvents="none" aria-hidden>
            {compactPrice}
          </Animated.View>
        </View>
      </Touchable>
      <PerpsModeToggle />
      {testIDs.walletButton ? (
        <ButtonIcon
          iconName="Wallet"
          accessibilityLabel={strings('perps.pro.wallet')}
          onPress={navigateToHome}
          testID={testIDs.walletButton}
        />
      ) : null}
      <WatchStar symbol={symbol} testID={testIDs.favoriteButton} />
    </View>
  );
}

export function PerpsMarketIdentitySubtitle({ symbol, testID }: { symbol: string; testID?: string }) {
  const ticker = getPerpsDisplaySymbol(symbol);
  return (
    <Text
      variant={TextVariant.BodySm}
      fontWeight={FontWeight.Medium}
      color={TextColor.TextAlternative}
      numberOfLines={1}
      maxFontSizeMultiplier={1.3}
      testID={testID}
    >
      {strings('perps.market_details.perp_pair', { ticker, collateral: PERPS_COLLATERAL_SYMBOL })}
    </Text>
  );
}

export const PerpsMarketHeaderCompactPrice = (props: LivePriceHeaderProps) => <LivePriceHeader {...props} />;

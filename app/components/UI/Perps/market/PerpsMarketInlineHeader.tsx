/*
 * Draws one row with a back button, the asset's logo, a title over the market's price, and
 * whatever the caller adds at the end. It keeps no state of its own: the caller decides the title
 * and what going back means, and `CompactPrice` looks up the price from the `market` it is given.
 */
import {
  ButtonIcon,
  FontWeight,
  LARGEST_SCALE_IN_BAR,
  Text,
  useIsTextEnlarged,
  useOneLine,
  useTailwind,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { ShownMarket } from '../frame/usePerpsNavigation';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';
import { CompactPrice } from './PerpsMarketSummary';

/** A header for screens about one market, with the market's price below the title. */
export function PerpsMarketInlineHeader({
  market,
  title,
  onBack,
  endAccessory,
}: {
  market: ShownMarket;
  title: string;
  onBack: () => void;
  endAccessory?: ReactNode;
}) {
  const tw = useTailwind();
  // Enlarged text drops the logo, which gives its 32 points and one gap of the row to the title
  // and price.
  const isEnlarged = useIsTextEnlarged();
  const numberOfLines = useOneLine();
  return (
    <View style={tw('min-h-14 flex-row items-center gap-3 px-6')}>
      <ButtonIcon
        iconName="Arrow2Left"
        accessibilityLabel={strings('controls.back')}
        onPress={onBack}
        twClassName="-ml-2"
      />
      {isEnlarged ? null : <PerpsAssetLogo symbol={market.symbol} size={32} />}
      <View style={tw('min-w-0 flex-1')}>
        <Text
          fontWeight={FontWeight.Medium}
          numberOfLines={numberOfLines}
          maxFontSizeMultiplier={LARGEST_SCALE_IN_BAR}
          accessibilityRole="header"
        >
          {title}
        </Text>
        <CompactPrice market={market} />
      </View>
      {endAccessory}
    </View>
  );
}

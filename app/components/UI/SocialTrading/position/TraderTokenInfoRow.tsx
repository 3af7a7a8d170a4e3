/*
 * Shows which token or market a position is about, with its avatar, title, change over the chosen
 * period and one key figure on the right. The row splits its props between an identity part, which
 * takes the free width, and a stat part, which is exported because the compact header shows it
 * too. All values come from the caller, and nothing is fetched or stored here.
 */
import {
  ButtonIcon,
  ButtonIconSize,
  FontWeight,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { Position } from '@nembra/social-controllers';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { formatCompactUsd } from '~/util/amounts';
import { formatPerpsFiat, PRICE_RANGES_UNIVERSAL } from '~/util/perps';
import { PositionAvatar } from '../parts/PositionAvatar';
import { colorOfGain, describePosition } from '../profile/PositionRow';
import { TraderPositionViewSelectorsIDs as ids } from '../testIds';
import { EM_DASH, formatPercent } from '../utils/formatters';
import { isPerpPosition } from '../utils/positions';

export type TraderTokenInfoRowProps = {
  position: Position;
  /**
   * Reaches the screen only for perps positions; a spot position shows its market cap instead.
   */
  currentPrice?: number;
  pricePercentChange?: number;
  /**
   * Inserted into the translated change text beside the percentage, so it has to describe the same
   * period as pricePercentChange.
   */
  activeTimePeriodLabel: string;
  /** Undefined if there is no address to copy. */
  onCopyTokenAddress?: () => void;
  /**
   * Has an effect only together with onCopyTokenAddress, because the button is otherwise not
   * rendered.
   */
  copyTokenAddressTestID?: string;
};

/**
 * The rest object collects all props except the position and the current price, so a prop added to
 * the type flows on to the identity part without a change here.
 */
export function TraderTokenInfoRow({ position, currentPrice, ...identity }: TraderTokenInfoRowProps) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center gap-3')} testID={ids.TOKEN_INFO_ROW}>
      <TraderTokenIdentity position={position} {...identity} />
      <TraderHeaderStat position={position} currentPrice={currentPrice} />
    </View>
  );
}

function TraderTokenIdentity({
  position,
  pricePercentChange,
  activeTimePeriodLabel,
  onCopyTokenAddress,
  copyTokenAddressTestID,
}: Omit<TraderTokenInfoRowProps, 'currentPrice'>) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-1 flex-row items-center gap-3')}>
      <PositionAvatar position={position} />
      <View style={tw('flex-1')}>
        <View style={tw('flex-row items-center gap-1')}>
          <Text variant={TextVariant.SectionHeading} numberOfLines={1} accessibilityRole="header" twClassName="shrink">
            {describePosition(position)}
          </Text>
          {onCopyTokenAddress ? (
            <ButtonIcon
              iconName="Copy"
              size={ButtonIconSize.Sm}
              accessibilityLabel={strings('social_leaderboard.trader_position.copy')}
              onPress={onCopyTokenAddress}
              testID={copyTokenAddressTestID}
            />
          ) : null}
        </View>
        <Text variant={TextVariant.BodySm} color={colorOfGain(pricePercentChange)}>
          {strings('social_leaderboard.trader_position.change', {
            change: formatPercent(pricePercentChange),
            period: activeTimePeriodLabel,
          })}
        </Text>
      </View>
    </View>
  );
}

/** The price of a perps market, or the market cap of a token. */
export function TraderHeaderStat({
  position,
  currentPrice,
}: Pick<TraderTokenInfoRowProps, 'position' | 'currentPrice'>) {
  const tw = useTailwind();
  // Selects both the figure and its caption below, which must stay in step so that a price is
  // never labelled as a market cap.
  const isPerp = isPerpPosition(position);
  // Tested for truthiness further down, so a market cap of 0 shows a dash just like a missing one.
  const { marketCap } = position;
  // Only undefined gives the dash here, so a price of 0 is still formatted as a number. The text
  // is computed for spot positions too, but not displayed.
  const price =
    currentPrice === undefined ? EM_DASH : formatPerpsFiat(currentPrice, { ranges: PRICE_RANGES_UNIVERSAL });
  return (
    <View style={tw('items-end')}>
      <Text fontWeight={FontWeight.Medium}>{isPerp ? price : marketCap ? formatCompactUsd(marketCap) : EM_DASH}</Text>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {strings(isPerp ? 'social_leaderboard.trader_position.price' : 'social_leaderboard.trader_position.market_cap')}
      </Text>
    </View>
  );
}

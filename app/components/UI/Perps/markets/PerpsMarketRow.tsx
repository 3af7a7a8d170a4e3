import { FontWeight, ListItem, Text, TextColor, TextVariant } from '@nembra/design-system';
import { getPerpsDisplaySymbol, type PerpsMarketData } from '@nembra/perps-controller';
import { memo } from 'react';
import { strings } from '~/locales/i18n';
import { readMarketTexts } from '~/util/perps';
import { colorOfChange, useMarketFigures } from '../parts/LivePrice';
import { PerpsAssetLogo } from '../parts/PerpsAssetLogo';
import { getMarketBadgeType, PerpsBadge } from '../parts/PerpsBadge';
import { PerpsLeverage } from '../parts/PerpsLeverage';
import { getPerpsMarketRowTestId, PerpsMarketRowSelectorsIDs as ids } from '../testIds';

export type PerpsMarketRowProps = {
  market: PerpsMarketData;
  onPress: (market: PerpsMarketData) => void;
  /** Shows the market's category, for lists with mixed categories. */
  showBadge?: boolean;
  /** Hides the volume. */
  compact?: boolean;
};

/** A market in a list. Price updates render only the figures, not the whole row. */
export const PerpsMarketRow = memo(function PerpsMarketRow({
  market,
  onPress,
  showBadge = false,
  compact = false,
}: PerpsMarketRowProps) {
  const badge = showBadge ? getMarketBadgeType(market) : undefined;
  return (
    <ListItem
      testID={getPerpsMarketRowTestId(market.symbol)}
      onPress={() => onPress(market)}
      avatar={<PerpsAssetLogo symbol={market.symbol} />}
      title={getPerpsDisplaySymbol(market.symbol)}
      titleEndAccessory={
        <>
          <PerpsLeverage maxLeverage={market.maxLeverage} />
          {badge ? <PerpsBadge type={badge} /> : null}
        </>
      }
      description={compact ? market.name : strings('perps.market.volume', { volume: readMarketTexts(market).volume })}
      value={<RowFigures market={market} />}
    />
  );
});

/** Price and change, from one subscription. */
function RowFigures({ market }: { market: PerpsMarketData }) {
  const { price, change, isOld } = useMarketFigures(market);
  return (
    <>
      <Text
        fontWeight={FontWeight.Medium}
        color={isOld ? TextColor.TextAlternative : TextColor.TextDefault}
        numberOfLines={1}
        testID={ids.PRICE}
      >
        {price}
      </Text>
      <Text
        variant={TextVariant.BodySm}
        color={isOld ? TextColor.TextAlternative : colorOfChange(change)}
        testID={ids.CHANGE}
      >
        {change}
      </Text>
    </>
  );
}

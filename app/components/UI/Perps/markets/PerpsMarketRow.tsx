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
  /** Tells the kind of the market, where markets of all kinds stand together. */
  showBadge?: boolean;
  /** Leaves out the volume. */
  compact?: boolean;
};

/** One market of a list. Its figures follow the exchange by themselves: a tick draws nothing but them. */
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

/** Two lines of one subscription. */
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

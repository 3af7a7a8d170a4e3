/*
 * Draws one open position as a card: size, side, value and profit, then liquidation price, margin
 * and exits, with further rows behind a button. The figures come from `position` and the actions
 * from optional callbacks, so the same card serves with or without buttons. The functions at the
 * end turn the liquidation price and the exits into text. The card is memoised, so callers that
 * keep the same `position` and callbacks spare it a render; `isWhole` is its only own state.
 */
import {
  ButtonIcon,
  ButtonIconSize,
  KeyValueRow,
  ListItem,
  SectionHeader,
  SensitiveText,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { PerpsPosition, PerpsTriggerOrder } from '@nembra/perps-controller';
import { BigNumber } from 'bignumber.js';
import { memo, type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatPercentage, formatPerpsFiat, formatPerpsPrice, formatPnl } from '~/util/perps';
import { describeCoins } from '../orders/describeCoins';
import { EditButton } from '../parts/EditButton';
import {
  PerpsTradeButtonsSelectorsIDs as buttons,
  PerpsHeroCardSelectorsIDs as cardIds,
  PerpsPositionCardSelectorsIDs as ids,
} from '../testIds';
import { PerpsInfoButton } from '../tooltips/PerpsInfoButton';

/**
 * Only `position` is required. Each callback brings its own button, so a caller can offer some
 * actions and leave out others.
 */
export type PerpsPositionCardProps = {
  position: PerpsPosition;
  /** Replaces the default title where several cards are listed. */
  title?: ReactNode;
  /** Used to show the distance to the liquidation price. */
  currentPrice?: number;
  /** Without these callbacks the card has no buttons. */
  onAutoClosePress?: () => void;
  /**
   * The edit button also needs isolated margin; for a cross position it stays away even when this
   * is given.
   */
  onMarginPress?: () => void;
  onModifyPress?: () => void;
  onClosePress?: () => void;
  /**
   * With this callback the title moves into a row with the share button. A plain string is then
   * wrapped in a heading here, while a node is placed as it is and must bring its own header role.
   */
  onSharePress?: () => void;
  testID?: string;
};

/** A position with its profit or loss, margin, liquidation price and exits. */
export const PerpsPositionCard = memo(function PerpsPositionCard({
  position,
  title = strings('perps.position.title'),
  currentPrice,
  onAutoClosePress,
  onMarginPress,
  onModifyPress,
  onClosePress,
  onSharePress,
  testID = ids.CARD,
}: PerpsPositionCardProps) {
  const tw = useTailwind();
  // Privacy mode covers the size, value, profit, margin and funding. Side, leverage, entry price,
  // liquidation price and exits stay readable. The profit also turns to a neutral colour, because
  // red or green would still reveal whether the position is losing.
  const isHidden = useSelector(selectPrivacyMode);
  const [isWhole, setWhole] = useState(false);
  // The sign carries the direction: "-2" is a short of 2 coins and "2" a long. Zero counts as
  // long.
  const size = Number.parseFloat(position.size);
  const pnl = Number(position.unrealizedPnl);
  const side = strings(size >= 0 ? 'perps.market.long_lowercase' : 'perps.market.short_lowercase');
  // `returnOnEquity` is a fraction, so "0.125" is passed on as 12.5.
  const returnText = formatPercentage(Number(position.returnOnEquity) * 100, 1);
  const fundingPaid = Number(position.cumulativeFunding.sinceOpen);

  return (
    <View style={tw('py-3')} testID={testID}>
      <SectionHeader
        title={
          onSharePress ? (
            <View style={tw('shrink flex-row items-center gap-1')}>
              {typeof title === 'string' ? (
                <Text variant={TextVariant.SectionHeading} accessibilityRole="header">
                  {title}
                </Text>
              ) : (
                title
              )}
              <ButtonIcon
                iconName="Share"
                size={ButtonIconSize.Sm}
                accessibilityLabel={strings('perps.hero_card.title')}
                onPress={onSharePress}
                testID={cardIds.OPEN_BUTTON}
              />
            </View>
          ) : (
            title
          )
        }
        endAccessory={
          <View style={tw('flex-row flex-wrap justify-end gap-x-6')}>
            {onModifyPress ? (
              <TextButton onPress={onModifyPress} testID={buttons.MODIFY}>
                {strings('perps.position.modify')}
              </TextButton>
            ) : null}
            {onClosePress ? (
              <TextButton onPress={onClosePress} testID={buttons.CLOSE}>
                {strings('perps.position.close')}
              </TextButton>
            ) : null}
          </View>
        }
      />
      <ListItem
        title={
          <View testID={ids.SIZE} style={tw('shrink')}>
            <Text fontWeight="medium" numberOfLines={1}>
              <SensitiveText fontWeight="medium" isHidden={isHidden} testID={ids.SIZE_VALUE}>
                {describeCoins(position.size, position.symbol)}
              </SensitiveText>
              {`, ${position.leverage.value}x ${side}`}
            </Text>
          </View>
        }
        description={strings('perps.position.entered_at', { price: formatPerpsPrice(position.entryPrice) })}
        value={
          <SensitiveText fontWeight="medium" isHidden={isHidden}>
            {formatPerpsFiat(position.positionValue)}
          </SensitiveText>
        }
        subvalue={
          <SensitiveText
            variant="body-sm"
            isHidden={isHidden}
            color={isHidden ? TextColor.TextAlternative : pnl < 0 ? TextColor.ErrorDefault : TextColor.SuccessDefault}
            testID={ids.PNL}
          >
            {`${formatPnl(pnl)} (${returnText})`}
          </SensitiveText>
        }
      />
      <KeyValueRow
        keyLabel={strings('perps.position.liquidation_price')}
        keyEndAccessory={<PerpsInfoButton contentKey="liquidation_price" />}
        value={writeLiquidation(position.liquidationPrice, currentPrice)}
      />
      <KeyValueRow
        keyLabel={strings('perps.position.margin')}
        keyEndAccessory={<PerpsInfoButton contentKey="margin" />}
        value={<SensitiveText isHidden={isHidden}>{formatPerpsFiat(position.marginUsed)}</SensitiveText>}
        valueEndAccessory={
          onMarginPress && position.leverage.type === 'isolated' ? (
            <EditButton label={strings('perps.position.edit_margin')} onPress={onMarginPress} testID={buttons.MARGIN} />
          ) : null
        }
      />
      <KeyValueRow
        keyLabel={strings('perps.position.auto_close')}
        keyEndAccessory={<PerpsInfoButton contentKey="tp_sl" />}
        value={writeExits(position)}
        valueEndAccessory={
          onAutoClosePress ? (
            <EditButton
              label={strings('perps.position.edit_exits')}
              onPress={onAutoClosePress}
              testID={buttons.EXITS}
            />
          ) : null
        }
      />
      {isWhole ? (
        <>
          <KeyValueRow
            keyLabel={strings('perps.position.margin_mode')}
            value={strings(
              position.leverage.type === 'cross' ? 'perps.position.cross_margin' : 'perps.position.isolated_margin',
            )}
          />
          <KeyValueRow
            keyLabel={strings('perps.position.funding')}
            keyEndAccessory={<PerpsInfoButton contentKey="funding_payments" />}
            // The exchange's figure is what the user has paid, so the sign is reversed.
            value={<SensitiveText isHidden={isHidden}>{formatPnl(-fundingPaid)}</SensitiveText>}
          />
        </>
      ) : null}
      <TextButton
        onPress={() => setWhole(!isWhole)}
        aria-expanded={isWhole}
        twClassName="min-h-11 self-start"
        testID={ids.DETAILS_BUTTON}
      >
        {strings(isWhole ? 'perps.position.less' : 'perps.position.more')}
      </TextButton>
    </View>
  );
});

/** For example "$3,069.2 (10% below)", as the distance is easier to judge than the price. */
function writeLiquidation(price: string | null, currentPrice: number | undefined): string {
  // A null price becomes an empty string, which parses to NaN.
  const value = Number.parseFloat(price ?? '');
  // Not the same as `value <= 0`: NaN fails each comparison, so the negated form catches a missing
  // or unreadable price as well as zero and below.
  if (!(value > 0)) return strings('perps.position.no_liquidation');
  const text = formatPerpsPrice(value);
  // Without a current price, or with one of 0, the distance is left out; this also keeps the
  // division below from dividing by zero.
  if (!currentPrice) return text;
  // With a liquidation price of 3,069.2 and a current price of 3,410 the gap is 340.8, or 9.99%,
  // which rounds to 10. The distance is measured against the current price, not the entry price.
  const percent = Math.round((Math.abs(value - currentPrice) / currentPrice) * 100);
  // The absolute value above loses the side, so it is worked out again here. Equal prices read as
  // 0% above.
  const key = value < currentPrice ? 'perps.position.price_below' : 'perps.position.price_above';
  return strings(key, { price: text, percent });
}

/** For example "TP $2,800, SL: 25% of your position". */
function writeExits(position: PerpsPosition): string {
  // An exit that is not set comes back as an empty string, which the filter below removes so that
  // no stray comma is left.
  const exits = [
    writeExit('take_profit', position.takeProfitPrice, position, position.takeProfitOrders),
    writeExit('stop_loss', position.stopLossPrice, position, position.stopLossOrders),
  ];
  // A line never ends between "TP" and its price.
  const parts = exits.filter(Boolean).map((exit) => exit.replaceAll(' ', '\u00a0'));
  // The comma is followed by an ordinary space, so a line can break between the two exits but not
  // inside one. With no exits the joined text is empty and the fallback takes over.
  return parts.join(', ') || strings('perps.position.none');
}

/** The price of an exit for the whole position, or else the share of the position that all partial exits cover. */
function writeExit(
  kind: 'take_profit' | 'stop_loss',
  wholePrice: string | undefined,
  { size }: PerpsPosition,
  orders: readonly PerpsTriggerOrder[] = [],
): string {
  // A price for the whole position wins; partial orders of the same kind are then not mentioned.
  if (wholePrice) return strings(`perps.position.${kind}`, { price: formatPerpsPrice(wholePrice) });
  // Must come before the sum, which needs at least one order. The empty text tells `writeExits` to
  // leave this exit out.
  if (orders.length === 0) return '';
  // Orders of 0.5 and 0.25 on a size of "-3" make 0.75 / 3 = 0.25, shown as 25%. The position's
  // size is made absolute because a short is negative. `BigNumber` matters for the rounding below:
  // in floating point 0.29 * 100 is slightly less than 29 and would be floored to 28. Orders that
  // add up to more than the position are capped at 100.
  const closed = BigNumber.sum(...orders.map((order) => order.size)).div(new BigNumber(size).abs());
  // Rounded down, so that a remaining unprotected part is never shown as covered.
  const percent = Math.min(100, closed.times(100).integerValue(BigNumber.ROUND_FLOOR).toNumber());
  const name = strings(kind === 'take_profit' ? 'perps.order.tp' : 'perps.order.sl');
  return `${name}: ${strings('perps.pro.share_of_position', { percent })}`;
}

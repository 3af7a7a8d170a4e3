/*
 * Draws one trade as a pressable list row with a direction arrow, a sentence about the action, the
 * time, the dollar cost and the token amount. The position supplies the symbol and decides between
 * perps and spot wording, while the trade supplies the figures. The row is memoised, so it skips
 * rendering only while the parent passes the same trade, position and onPress references.
 */
import { Icon, IconColor, ListItem, useTailwind } from '@nembra/design-system';
import { getPerpsDisplaySymbol } from '@nembra/perps-controller';
import type { Position, Trade } from '@nembra/social-controllers';
import { memo } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { formatTokenAmount, formatTradeTime, formatUsdOrDash } from '../utils/formatters';
import { getPerpTradeAction, isPerpPosition } from '../utils/positions';

type Props = { trade: Trade; position: Position; onPress: (trade: Trade) => void };

/** One trade of the position. A press shows it on the chart. */
export const TradeRow = memo(function TradeRow({ trade, position, onPress }: Props) {
  const tw = useTailwind();
  // Any intent other than 'enter' is drawn as an exit, with the down arrow and the error colour.
  const isEntry = trade.intent === 'enter';
  const isPerp = isPerpPosition(position);
  const symbol = isPerp ? getPerpsDisplaySymbol(position.tokenSymbol) : position.tokenSymbol;
  // The result becomes the last part of a translation key: a spot trade with intent 'enter' gives
  // 'bought', hence social_leaderboard.feed_view.bought. A new action therefore needs a matching
  // text there.
  const action = isPerp ? getPerpTradeAction(trade) : isEntry ? 'bought' : 'sold';
  return (
    <ListItem
      onPress={() => onPress(trade)}
      accessibilityHint={strings('social_leaderboard.trader_position.show_trade')}
      avatar={
        <View style={tw('h-10 w-10 items-center justify-center rounded-full bg-muted')}>
          <Icon
            name={isEntry ? 'Arrow2Up' : 'Arrow2Down'}
            color={isEntry ? IconColor.SuccessDefault : IconColor.ErrorDefault}
          />
        </View>
      }
      title={strings(`social_leaderboard.feed_view.${action}`, { symbol })}
      description={formatTradeTime(trade.timestamp)}
      value={formatUsdOrDash(trade.usdCost)}
      subvalue={strings('social_leaderboard.trader_position.amount', {
        amount: formatTokenAmount(trade.tokenAmount),
        symbol,
      })}
    />
  );
});

import type { ComponentProps } from 'react';
import { TrendingTokenRowItem } from '~/components/UI/Watchlist';
import { QuickTradeButton } from './QuickTradeButton';

type RowProps = ComponentProps<typeof TrendingTokenRowItem>;

export type TokenRowItemProps = Pick<RowProps, 'changeOver'> & {
  token: RowProps['asset'];
  index: number;
  tokenDetailsSource: RowProps['source'];
  onCardPress?: (index: number) => void;
  /** Buys the token without leaving the list. */
  onQuickTrade?: (token: RowProps['asset']) => void;
};

/** A token or stock in one of the lists. */
export function TokenRowItem({
  token,
  index,
  tokenDetailsSource,
  onCardPress,
  onQuickTrade,
  ...row
}: TokenRowItemProps) {
  return (
    <TrendingTokenRowItem
      {...row}
      asset={token}
      position={index}
      source={tokenDetailsSource}
      onCardPress={onCardPress && (() => onCardPress(index))}
      endAccessory={onQuickTrade ? <QuickTradeButton token={token} onPress={onQuickTrade} /> : undefined}
    />
  );
}

import { ListItem, layout, Skeleton, TextColor, useTailwind } from '@nembra/design-system';
import { getPerpsDisplaySymbol } from '@nembra/perps-controller';
import type { Position } from '@nembra/social-controllers';
import { memo } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { PositionAvatar } from '../parts/PositionAvatar';
import { formatPercent, formatSignedUsd, formatTokenAmount, formatUsdOrDash } from '../utils/formatters';
import { getPositionNetworkBadge, isPerpPosition } from '../utils/positions';
import type { PositionTab } from './profileRules';

export type PositionRowProps = { position: Position; tab: PositionTab; onPress: (positionId: string) => void };

/** One position, with its present value if open, or its profit if closed. */
export const PositionRow = memo(function PositionRow({ position, tab, onPress }: PositionRowProps) {
  const { boughtUsd, currentValueUSD, pnlPercent, positionId, realizedPnl } = position;
  const change = tab === 'open' ? pnlPercent : boughtUsd > 0 ? (realizedPnl / boughtUsd) * 100 : undefined;
  return (
    <ListItem
      testID={`trader-position-row-${positionId}`}
      onPress={() => onPress(positionId)}
      avatar={<PositionAvatar position={position} />}
      title={describePosition(position)}
      description={describeHolding(position)}
      value={tab === 'open' ? formatUsdOrDash(currentValueUSD) : formatSignedUsd(realizedPnl)}
      subvalue={formatPercent(change)}
      subvalueProps={{ color: colorOfGain(change) }}
    />
  );
});

/** For example "ETH 5x long", or a token's name. */
export function describePosition(position: Position): string {
  const { perpLeverage, perpPositionType, tokenName, tokenSymbol } = position;
  if (!isPerpPosition(position)) return tokenName || tokenSymbol;
  const symbol = getPerpsDisplaySymbol(tokenSymbol);
  if (!perpPositionType) return symbol;
  const direction = strings(`social_leaderboard.profile.${perpPositionType}`);
  return perpLeverage
    ? strings('social_leaderboard.profile.perp', { symbol, leverage: Number(perpLeverage.toFixed(1)), direction })
    : strings('social_leaderboard.profile.perp_plain', { symbol, direction });
}

function describeHolding(position: Position): string {
  const { chain, positionAmount, tokenSymbol } = position;
  const amount = formatTokenAmount(positionAmount);
  if (isPerpPosition(position)) {
    return strings('social_leaderboard.profile.amount_in_perps', {
      amount,
      symbol: getPerpsDisplaySymbol(tokenSymbol),
    });
  }
  const network = getPositionNetworkBadge(chain)?.name ?? chain;
  return strings('social_leaderboard.profile.amount_on', {
    amount,
    symbol: tokenSymbol,
    network: network.charAt(0).toUpperCase() + network.slice(1),
  });
}

/** Green for a gain, red for a loss, neutral for no figure or a negligible one. */
export function colorOfGain(value: number | null | undefined): TextColor {
  if (!value || Math.abs(value) < 0.05) return TextColor.TextAlternative;
  return value > 0 ? TextColor.SuccessDefault : TextColor.ErrorDefault;
}

export function PositionRowSkeleton() {
  const tw = useTailwind();
  return (
    <View style={[tw('flex-row items-center gap-4'), { height: layout.row }]}>
      <Skeleton height={layout.avatar} width={layout.avatar} twClassName="rounded-full" />
      <View style={tw('flex-1 gap-1')}>
        <Skeleton height={20} width={112} />
        <Skeleton height={16} width={144} />
      </View>
      <View style={tw('items-end gap-1')}>
        <Skeleton height={20} width={80} />
        <Skeleton height={16} width={48} />
      </View>
    </View>
  );
}

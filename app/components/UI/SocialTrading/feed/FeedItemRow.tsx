import {
  ButtonSize,
  FontWeight,
  Skeleton,
  Tag,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import { PerpsAssetLogo } from '~/components/UI/Perps';
import { TokenAvatar } from '~/components/UI/Tokens';
import { TraderAvatar } from '~/components/UI/TradingSignals';
import { strings } from '~/locales/i18n';
import { CardButton } from '../parts/CardButton';
import {
  getFeedItemTestId,
  getFeedNewPositionTestId,
  getFeedTradeButtonTestId,
  getFeedTradeCardTestId,
  getFeedTraderTestId,
} from '../testIds';
import { formatTradeTime, formatUsdOrDash } from '../utils/formatters';
import type { FeedRow } from './feedRows';

export type FeedItemRowProps = {
  row: FeedRow;
  /** False if the wallet cannot trade this asset. */
  isTradable: boolean;
  onTrade: (row: FeedRow) => void;
  onTrader: (row: FeedRow) => void;
  onPosition: (row: FeedRow) => void;
};

/** A trader's trade, with a button for trading the same asset. */
export const FeedItemRow = memo(function FeedItemRow({
  row,
  isTradable,
  onTrade,
  onTrader,
  onPosition,
}: FeedItemRowProps) {
  const tw = useTailwind();
  // Enlarged text needs the whole width: the button is then placed below it.
  const isEnlarged = useIsTextEnlarged();
  const { action, id, imageUrl, isNewPosition, timestamp, traderAddress, usd, username } = row;
  const isSpot = row.type === 'spot';
  const symbol = isSpot ? row.tokenSymbol : row.marketSymbol;
  return (
    <View style={tw('gap-2 px-6 py-2')} testID={getFeedItemTestId(id)}>
      <Touchable
        onPress={() => onTrader(row)}
        accessibilityLabel={username}
        drawnSize={32}
        style={tw('flex-row items-center gap-2')}
        testID={getFeedTraderTestId(id)}
      >
        <TraderAvatar address={traderAddress} name={username} imageUrl={imageUrl} size="sm" />
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} numberOfLines={1} twClassName="shrink">
          {username}
        </Text>
        {isNewPosition ? (
          <View testID={getFeedNewPositionTestId(id)}>
            <Tag>{strings('social_leaderboard.feed_view.new_position')}</Tag>
          </View>
        ) : null}
        <View style={tw('flex-1')} />
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="shrink-0">
          {formatTradeTime(timestamp)}
        </Text>
      </Touchable>
      <View style={tw('gap-3 rounded-xl bg-section p-3', !isEnlarged && 'flex-row items-center')}>
        <Touchable
          onPress={() => onPosition(row)}
          isDisabled={!row.positionId}
          style={tw('flex-row items-center gap-3', !isEnlarged && 'flex-1')}
          testID={getFeedTradeCardTestId(id)}
        >
          {isSpot ? (
            <TokenAvatar address={row.tokenAddress} chainId={row.chain} name={symbol} />
          ) : (
            <PerpsAssetLogo symbol={row.tradeSymbol} />
          )}
          <View style={tw('flex-1')}>
            <Text fontWeight={FontWeight.Medium} numberOfLines={isEnlarged ? 2 : 1}>
              {strings(`social_leaderboard.feed_view.${action}`, { symbol })}
            </Text>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={1}>
              {formatUsdOrDash(usd)}
            </Text>
          </View>
        </Touchable>
        {isTradable ? (
          <CardButton
            size={ButtonSize.Sm}
            twClassName="self-center"
            accessibilityLabel={strings(
              isSpot ? 'social_leaderboard.feed_view.buy_name' : 'social_leaderboard.feed_view.trade_name',
              { symbol },
            )}
            onPress={() => onTrade(row)}
            testID={getFeedTradeButtonTestId(id)}
          >
            {strings(isSpot ? 'social_leaderboard.feed_view.buy' : 'social_leaderboard.feed_view.trade')}
          </CardButton>
        ) : null}
      </View>
    </View>
  );
});

export function FeedItemRowSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-2 px-6 py-2')}>
      <View style={tw('flex-row items-center gap-2')}>
        <Skeleton height={24} width={24} twClassName="rounded-full" />
        <Skeleton height={20} width={96} />
      </View>
      <Skeleton height={64} width="100%" twClassName="rounded-xl" />
    </View>
  );
}

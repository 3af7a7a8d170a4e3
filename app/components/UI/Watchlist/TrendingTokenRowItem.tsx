import { ListItem } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { useSelector } from 'react-redux';
import { formatMarketDetails, formatTokenPrice } from '~/components/UI/TokenDetails';
import { StockBadge, TokenAvatar, useRWAToken } from '~/components/UI/Tokens';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { useAnalytics } from '~/util/analytics';
import {
  formatSignedPercent,
  getAssetNavigationParams,
  getSignedPercentColor,
  type TokenDetailsSource,
} from '~/util/assets';
import { trackTokenListItemClicked } from './analytics';
import type { TrendingRowAsset } from './mapWatchlistTokenToTrendingAsset';
import { getTrendingTokenRowItemTestId } from './testIds';

export type TrendingTokenRowItemProps = {
  asset: TrendingRowAsset;
  source: TokenDetailsSource;
  /** Position in the list, starting at 0. */
  position: number;
  /** Period of the price change. */
  changeOver?: keyof NonNullable<TrendingRowAsset['priceChangePct']>;
  endAccessory?: ReactNode;
  isInteractive?: boolean;
  /** Called on a press, before the token's page opens. */
  onCardPress?: () => void;
};

/** A token that the user may not hold, with its market data, price and price change. */
export function TrendingTokenRowItem({
  asset,
  source,
  position,
  changeOver = 'h24',
  endAccessory,
  isInteractive,
  onCardPress,
}: TrendingTokenRowItemProps) {
  const { navigate } = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const currency = useSelector(selectCurrentCurrency);
  const { isStockToken } = useRWAToken();
  const params = getAssetNavigationParams(asset, source);
  const { assetId, name, symbol } = asset;
  const price = Number(asset.price);
  const changeText = asset.priceChangePct?.[changeOver];
  const change = changeText === undefined ? undefined : Number(changeText);
  const { marketCap } = formatMarketDetails(
    { marketCap: asset.marketCap || undefined },
    { locale, currentCurrency: currency, needsConversion: false },
  );
  const open = () => {
    onCardPress?.();
    trackTokenListItemClicked(trackEvent, createEventBuilder, { asset: assetId, source, position });
    if (params) navigate('AssetStackFlow', params);
  };

  return (
    <ListItem
      testID={getTrendingTokenRowItemTestId(assetId)}
      isInteractive={isInteractive ?? params !== undefined}
      onPress={params && isInteractive !== false ? open : undefined}
      avatar={
        <TokenAvatar
          address={params?.address ?? assetId}
          chainId={params?.chainId ?? ''}
          name={name || symbol}
          image={params?.image}
        />
      }
      title={name || symbol}
      titleEndAccessory={isStockToken(asset) ? <StockBadge token={asset} /> : undefined}
      description={marketCap ? strings('watchlist.market_cap', { symbol, amount: marketCap }) : symbol}
      value={price > 0 ? formatTokenPrice(price, currency) : '—'}
      subvalue={change === undefined || price <= 0 ? undefined : formatSignedPercent(change, locale)}
      subvalueProps={{ color: getSignedPercentColor(change ?? 0) }}
      endAccessory={endAccessory}
    />
  );
}

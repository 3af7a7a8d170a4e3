import { ListItem } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { formatTokenPrice } from '~/components/UI/TokenDetails';
import { getPriceChangeFieldKey, type TimeOption, TrendingTokenLogo } from '~/components/UI/Trending';
import type { TrendingRowAsset } from '~/components/UI/Watchlist';
import { locale } from '~/locales/i18n';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { formatSignedPercent, getSignedPercentColor } from '~/util/assets';

type Props = { token: TrendingRowAsset; time: TimeOption; onPress: () => void };

/** A popular token. A press selects it as the token to buy. */
export function DiscoveredTokenRow({ token, time, onPress }: Props) {
  const currency = useSelector(selectCurrentCurrency);
  const { assetId, symbol, name, priceChangePct } = token;
  const price = Number(token.price);
  const change = priceChangePct?.[getPriceChangeFieldKey(time)];
  return (
    <ListItem
      avatar={<TrendingTokenLogo assetId={assetId} symbol={symbol} />}
      title={name}
      description={symbol}
      value={price > 0 ? formatTokenPrice(price, currency) : '—'}
      subvalue={change === undefined ? undefined : formatSignedPercent(Number(change), locale)}
      subvalueProps={{ color: getSignedPercentColor(Number(change ?? 0)) }}
      onPress={onPress}
      testID={`swap-discovery-token-${assetId}`}
    />
  );
}

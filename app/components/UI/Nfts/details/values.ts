import type { Nft } from '@nembra/nft-controller';
import { formatTokenQuantity } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { getFormatters } from '~/util/intl';

/** The highest bid for the NFT or for any item of its collection, in the chain's native coin. */
export function getCurrentHighestBidValue(
  { topBid, collection }: Pick<Nft, 'topBid' | 'collection'>,
  ticker: string,
): string | undefined {
  const bids = [topBid?.native, collection?.topBid?.native].filter((bid) => bid !== undefined);
  return bids.length > 0 ? `${formatTokenQuantity(BigNumber.max(...bids).toFixed(), locale)} ${ticker}` : undefined;
}

/** Undefined when neither an exchange rate nor a dollar value is known. */
export function getValueInFormattedCurrency(
  { native, usd }: { native: string; usd?: number },
  { currency, conversionRate }: { currency: string; conversionRate?: number },
): string | undefined {
  const { formatCurrency } = getFormatters();
  if (usd !== undefined && (!conversionRate || currency === 'usd')) return formatCurrency(usd, 'usd');
  return conversionRate ? formatCurrency(new BigNumber(native).times(conversionRate).toNumber(), currency) : undefined;
}

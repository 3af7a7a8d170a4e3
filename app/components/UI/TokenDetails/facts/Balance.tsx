/*
 * Renders one list row from the balance and the market figures: the amount held, its value and
 * today's gain. The three are worked out first; privacy mode then masks amount and value and drops
 * the gain. An unknown amount or price gives a placeholder, so that it can't be mistaken for zero.
 */
import { Icon, IconColor, IconSize, ListItem, maskOf, SensitiveTextLength, Skeleton } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatAssetAmount, getFormattedValuePrice, getPercentageTextColor } from '~/util/assets';
import { useFormatters } from '~/util/intl';
import { NO_FIGURE } from '../price/formatTokenPrice';
import type { TokenMarket } from '../price/useTokenMarket';
import { TokenOverviewSelectorsIDs } from '../testIds';
import type { Token } from '../useToken';
import type { TokenBalance } from './useTokenBalance';

/**
 * Made once, without looking at the amount, so its length tells nothing about the figure it
 * covers.
 */
const MASK = maskOf(SensitiveTextLength.Short);

/** The account's balance of the token, its value, and today's gain or loss. */
export function Balance({ token, balance, market }: { token: Token; balance: TokenBalance; market: TokenMarket }) {
  const { formatCurrencyWithMinThreshold } = useFormatters();
  const isHidden = useSelector(selectPrivacyMode);
  const { amount, status } = balance;
  const { figures, currency } = market;
  const isOld = status === 'old';

  const held =
    amount === undefined
      ? NO_FIGURE
      : `${isHidden ? MASK : formatAssetAmount(amount, token.chainId)} ${token.symbol ?? ''}`;
  // Stays undefined, not 0, when the price or the amount is unknown; the value below depends on
  // that difference.
  const worth = figures && amount !== undefined ? Number(amount) * figures.price : undefined;
  const percent = figures?.pricePercentChange1d ?? token.pricePercentChange1d;
  // Worth now minus worth a day ago: 110 after a rise of 10 percent was 110 / 1.1 = 100, so the
  // gain is 10. At -100 percent the divisor would be zero, and below that the earlier worth would
  // be negative, so these give 0, as do unknown figures.
  const gain = worth && percent && percent > -100 ? worth - worth / (1 + percent / 100) : 0;
  // Changes smaller than 0.01 in either direction get no text. In privacy mode the gain is left
  // out, since it would hint at the size of the balance.
  const showsGain = Math.abs(gain) >= 0.01 && !isHidden;

  return (
    <ListItem
      testID={TokenOverviewSelectorsIDs.BALANCE}
      twClassName="mt-4"
      title={strings(token.isStaked ? 'asset_overview.your_staked_balance' : 'asset_overview.your_balance')}
      description={status === 'loading' ? <Skeleton height={20} width={80} /> : held}
      descriptionEndAccessory={
        isOld && (
          <Icon
            name="Clock"
            size={IconSize.Xs}
            color={IconColor.IconAlternative}
            accessibilityLabel={strings('wallet.old_amount')}
          />
        )
      }
      value={worth === undefined ? NO_FIGURE : isHidden ? MASK : formatCurrencyWithMinThreshold(worth, currency)}
      subvalue={
        showsGain ? strings('asset_overview.gain_today', { amount: getFormattedValuePrice(gain, currency) }) : undefined
      }
      subvalueProps={{ color: getPercentageTextColor(isOld || market.isOld, gain) }}
    />
  );
}

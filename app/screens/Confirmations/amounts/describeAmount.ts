/*
 * Turns a raw token amount into display text, with a fiat value where a rate is known.
 */
import type { BigNumber } from 'bignumber.js';
import { locale, strings } from '~/locales/i18n';
import { formatAmountMaxPrecision } from '~/util/amounts';
import { calcTokenAmount } from '~/util/transactions';
import type { TokenAsset } from '../tokens/useTokenAsset';

/** Formats an amount ("1,234.5 LUSD") or a collectible ("Cats #7"). Without the token's decimals there is no figure. */
export function describeAmount(
  asset: TokenAsset,
  amount: bigint,
  tokenId?: bigint,
): { text: string; fiatValue?: BigNumber } {
  // Compared with undefined because 0n is a valid id. One item of id 7 reads "Cats #7", three read
  // "3 × Cats #7".
  if (tokenId !== undefined) {
    const item = `${asset.name ?? strings('confirm.collectible')} #${tokenId}`;
    return { text: amount === 1n ? item : `${amount} × ${item}` };
  }
  if (asset.decimals === undefined)
    return { text: strings('confirm.unreadable_amount_of', { symbol: asset.displayName }) };
  const whole = calcTokenAmount(amount, asset.decimals);
  // Without a fiat rate, fiatValue stays undefined, not zero.
  return {
    text: `${formatAmountMaxPrecision(locale, whole)} ${asset.displayName}`,
    fiatValue: asset.fiatRate?.times(whole),
  };
}

import { type ActivityStatus, getMainToken } from '@nembra/activity-formatting';
import { strings } from '~/locales/i18n';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { getFormatters } from '~/util/intl';
import { resolveActivityListItemTitle } from '../row/resolveActivityListItemTitle';
import { formatActivityToken } from './useActivityAmounts';
import { findOwnItem } from './useActivitySources';
import { selectGetAddressName, shortenAddress } from './useAddressNames';

/**
 * Describes one of the wallet's own transactions, as "0.1 ETH to Maya" or "Swapped · 250 USDC". `status` is passed in,
 * because the store can lag behind the transaction controller.
 */
export function describeOwnTransaction(
  state: RootState,
  { id, status }: { id: string; status: ActivityStatus },
): string | undefined {
  const item = findOwnItem(state, id);
  const token = item && getMainToken(item);
  if (!item || !token?.symbol) return undefined;
  const isHidden = selectPrivacyMode(state);
  const written = formatActivityToken(token, { formatters: getFormatters(), isHidden });
  // A revocation allows nothing, so it is named by its token alone.
  const amount = (item.type === 'revokeSpendingCap' ? undefined : written) ?? token.symbol;
  const { to } = item.data;
  if (item.type !== 'send' || !to) {
    // A bridge is under way until its money has arrived, even though its transaction is complete.
    const stage = item.type === 'bridge' && status === 'success' ? item.status : status;
    return `${resolveActivityListItemTitle({ ...item, status: stage })} · ${amount}`;
  }
  const name = selectGetAddressName(state)(to, item.chainId) ?? shortenAddress(to);
  return `${amount} ${strings('activity.to_name', { name })}`;
}

import {
  type ActivityItem,
  type ActivityKind,
  getActivityFromTo,
  isSpendingCapKind,
} from '@nembra/activity-formatting';
import { areAddressesEqual } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { describeMint, type GetAddressName, shortenAddress } from '../source/useAddressNames';

export function getSubtitle(item: ActivityItem, getName: GetAddressName): string | undefined {
  const { sourceToken, soldTokens, destinationToken, token, to: spender } = item.data;
  const given = soldTokens ? strings('activity.tokens', { count: soldTokens.length }) : sourceToken?.symbol;
  if (given && destinationToken?.symbol) {
    return strings('activity.token_to_token', { from: given, to: destinationToken.symbol });
  }
  const nameOf = (address: string) => ({ name: getName(address, item.chainId) ?? shortenAddress(address) });
  // Until the spender is known, the called contract is only the token's.
  if (isSpendingCapKind(item.type)) return spender && strings('activity.for_name', nameOf(spender));
  // For transfers between the user's own balances, the contracts' addresses mean nothing to the user.
  if (isOwnPlace(item.type)) return undefined;
  const { from, to } = getActivityFromTo(item);
  const mint = describeMint(from);
  if (mint) return mint;
  if (token?.direction === 'in') return from ? strings('activity.from_name', nameOf(from)) : undefined;
  if (!to) return undefined;
  const collector = findCollector(item);
  const name = collector && getName(collector, item.chainId);
  return strings(
    item.type === 'send' || item.type === 'nftSell' ? 'activity.to_name' : 'activity.with_name',
    name ? { name } : nameOf(to),
  );
}

/** Whether an item moves money between the user's own balances. */
export const isOwnPlace = (kind: ActivityKind) => /AddFunds$|WithdrawFunds$|^predictionClaim|^claimKusd/.test(kind);

/**
 * The contract through which somebody else has taken a payment, as the card's issuer does for each purchase. The address
 * to which it passes the money means nothing to the user.
 */
function findCollector({ raw, data }: ActivityItem): string | undefined {
  if (raw?.type !== 'apiEvmTransaction') return undefined;
  const { from, to } = raw.data;
  return areAddressesEqual(from, data.from) || areAddressesEqual(to, data.from) ? undefined : to;
}

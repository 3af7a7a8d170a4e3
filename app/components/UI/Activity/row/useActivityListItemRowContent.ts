import {
  type ActivityItem,
  type ActivityKind,
  type ActivityTokenAmount,
  getActivityFromTo,
  getLocalGroup,
  getMainToken,
  isSpendingCapKind,
  tokenToFiatNumber,
} from '@nembra/activity-formatting';
import { getChainIdOfAsset, isNativeAddress, ZERO_ADDRESS } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectTickerByChainId } from '~/selectors/networkController';
import { selectSingleTokenByAddressAndChainId } from '~/selectors/tokensController';
import type { RootState } from '~/store/types';
import { signOf, useActivityAmounts } from '../source/useActivityAmounts';
import { type GetAddressName, shortenAddress, useAddressNames } from '../source/useAddressNames';
import { useUnverifiedToken } from '../source/useUnverifiedToken';
import { useWholeApproval } from '../source/useWholeApproval';
import { resolveActivityListItemTitle } from './resolveActivityListItemTitle';

/** What the row of an item says. Its details say the same, larger. */
export function useActivityListItemRowContent(reported: ActivityItem) {
  const item = useWholeApproval(reported);
  const token = getMainToken(item);
  // What a bridge brings has its price on the other chain.
  const amounts = useActivityAmounts(token?.assetId ? getChainIdOfAsset(token.assetId) : item.chainId);
  const getName = useAddressNames();
  const { sourceToken, soldTokens, destinationToken, paymentToken } = item.data;
  const otherToken = paymentToken ?? (destinationToken && sourceToken);
  // What did not happen has moved nothing, and neither has a spending cap.
  const hasSign = (item.status === 'success' || item.status === 'pending') && !isSpendingCapKind(item.type);
  const sign = (amount: ActivityTokenAmount | undefined) => (hasSign && amount ? signOf(amount) : '');
  const fiat = tokenToFiatNumber(token, amounts.rates);
  const isRevoked = item.type === 'revokeSpendingCap';
  const unverified = useUnverifiedToken(item);
  const fundsSubtitle = useFundsSubtitle(item);
  // Paid with another token, or taken out as one, none of this one has left the account or reached it.
  const ownSign = fundsSubtitle ? '' : sign(token);
  const sold = soldTokens?.map((one) => amounts.formatToken(one, sign(one)) ?? one.symbol).join(', ');
  const worth = sold ?? amounts.formatToken(otherToken, sign(otherToken)) ?? amounts.formatFiat(fiat, sign(token));

  return {
    title: resolveActivityListItemTitle(item),
    subtitle: fundsSubtitle ?? getSubtitle(item, getName),
    avatarTokens: resolveAvatarTokens(item),
    primaryAmount: (isRevoked ? undefined : amounts.formatToken(token, ownSign)) ?? token?.symbol,
    // Also in the place of a price: a contract can announce that it was paid.
    secondaryAmount: unverified ? strings('token.unverified') : worth,
    /** Without a sign. */
    fiatAmount: amounts.formatFiat(fiat),
    sign: ownSign,
    hasArrived: item.status === 'success' && token?.direction === 'in' && !token.isAwaited && !unverified,
    /** The contract of a token that nobody vouches for. */
    unverifiedAddress: unverified?.address,
  };
}

/** Which other token has paid for money that was moved to a place of the wallet's own, or as which it has come out. */
function useFundsSubtitle(item: ActivityItem): string | undefined {
  const pay = isOwnPlace(item.type) ? getLocalGroup(item)?.primaryTransaction.nembraPay : undefined;
  const { chainId, isPostQuote, tokenAddress } = pay ?? {};
  const symbol = useSelector((state: RootState) => {
    if (!chainId || !tokenAddress) return undefined;
    if (isNativeAddress(tokenAddress)) return selectTickerByChainId(state, chainId);
    return selectSingleTokenByAddressAndChainId(state, tokenAddress, chainId)?.symbol;
  });
  if (!symbol || symbol === item.data.token?.symbol) return undefined;
  return strings(isPostQuote ? 'activity.as_token' : 'activity.paid_with', { symbol });
}

const isOwnPlace = (kind: ActivityKind) => /AddFunds$|WithdrawFunds$|^predictionClaim|^claimKusd/.test(kind);

/** At most two: what was given, then what was got. */
export function resolveAvatarTokens({ type, data }: ActivityItem): ActivityTokenAmount[] {
  const { soldTokens, destinationToken, token, sourceToken = soldTokens?.[0] } = data;
  const isLending = type === 'lendingDeposit' || type === 'lendingWithdrawal';
  const tokens = (isLending ? [destinationToken ?? sourceToken] : [sourceToken, destinationToken, token]).filter(
    (candidate): candidate is ActivityTokenAmount => Boolean(candidate?.symbol ?? candidate?.assetId),
  );
  const keys = tokens.map(({ assetId, symbol }) => assetId ?? symbol);
  return tokens.filter((_, index) => keys.indexOf(keys[index]) === index).slice(0, 2);
}

function getSubtitle(item: ActivityItem, getName: GetAddressName): string | undefined {
  const { sourceToken, soldTokens, destinationToken, token, to: spender } = item.data;
  const given = soldTokens ? strings('activity.tokens', { count: soldTokens.length }) : sourceToken?.symbol;
  if (given && destinationToken?.symbol) {
    return strings('activity.token_to_token', { from: given, to: destinationToken.symbol });
  }
  const nameOf = (address: string) => ({ name: getName(address, item.chainId) ?? shortenAddress(address) });
  // Until the spender is known, the called contract is only the token.
  if (isSpendingCapKind(item.type)) return spender && strings('activity.for_name', nameOf(spender));
  // The contracts between the user's own places tell nobody anything.
  if (isOwnPlace(item.type)) return undefined;
  const { from, to } = getActivityFromTo(item);
  if (from === ZERO_ADDRESS) return strings('activity.newly_minted');
  if (token?.direction === 'in') return from ? strings('activity.from_name', nameOf(from)) : undefined;
  if (!to) return undefined;
  return strings(
    item.type === 'send' || item.type === 'nftSell' ? 'activity.to_name' : 'activity.with_name',
    nameOf(to),
  );
}

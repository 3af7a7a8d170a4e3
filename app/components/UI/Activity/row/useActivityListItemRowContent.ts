import {
  type ActivityItem,
  type ActivityTokenAmount,
  getLocalGroup,
  getMainToken,
  isSpendingCapKind,
  tokenToFiatNumber,
} from '@nembra/activity-formatting';
import { getChainIdOfAsset, isNativeAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectTickerByChainId } from '~/selectors/networkController';
import { selectSingleTokenByAddressAndChainId } from '~/selectors/tokensController';
import type { RootState } from '~/store/types';
import { signOf, useActivityAmounts } from '../source/useActivityAmounts';
import { useAddressNames } from '../source/useAddressNames';
import { useUnverifiedToken } from '../source/useUnverifiedToken';
import { useWholeApproval } from '../source/useWholeApproval';
import { getSubtitle, isOwnPlace } from './getSubtitle';
import { resolveActivityListItemTitle } from './resolveActivityListItemTitle';

/** The texts of an item's row, which its details show as well. */
export function useActivityListItemRowContent(reported: ActivityItem) {
  const item = useWholeApproval(reported);
  const token = getMainToken(item);
  // The token received from a bridge is priced on the other chain.
  const amounts = useActivityAmounts(token?.assetId ? getChainIdOfAsset(token.assetId) : item.chainId);
  const getName = useAddressNames();
  const { sourceToken, soldTokens, destinationToken, paymentToken } = item.data;
  const otherToken = paymentToken ?? (destinationToken && sourceToken);
  // A failed transaction and a spending cap move no money, so their amounts have no sign.
  const hasSign = (item.status === 'success' || item.status === 'pending') && !isSpendingCapKind(item.type);
  const sign = (amount: ActivityTokenAmount | undefined) => (hasSign && amount ? signOf(amount) : '');
  const fiat = tokenToFiatNumber(token, amounts.rates);
  const isRevoked = item.type === 'revokeSpendingCap';
  const unverified = useUnverifiedToken(item);
  const fundsSubtitle = useFundsSubtitle(item);
  // If another token was used to pay or be paid out, this one has not left or reached the account.
  const ownSign = fundsSubtitle ? '' : sign(token);
  const sold = soldTokens?.map((one) => amounts.formatToken(one, sign(one)) ?? one.symbol).join(', ');
  const worth =
    (token && sold) ?? amounts.formatToken(otherToken, sign(otherToken)) ?? amounts.formatFiat(fiat, ownSign);

  return {
    title: resolveActivityListItemTitle(item),
    subtitle: fundsSubtitle ?? getSubtitle(item, getName),
    avatarTokens: resolveAvatarTokens(item),
    primaryAmount: (isRevoked ? undefined : amounts.formatToken(token, ownSign)) ?? token?.symbol ?? sold,
    // Replaces the value as well, because an unknown contract can announce any payment.
    secondaryAmount: unverified ? strings('token.unverified') : worth,
    /** Without a plus or minus sign. */
    fiatAmount: amounts.formatFiat(fiat),
    sign: ownSign,
    hasArrived: item.status === 'success' && token?.direction === 'in' && !token.isAwaited && !unverified,
    /** The contract of an unverified token. */
    unverifiedAddress: unverified?.address,
  };
}

/** Names the other token with which a deposit was paid, or in which a withdrawal was paid out. */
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

/** At most two tokens: the one given, then the one received. */
export function resolveAvatarTokens({ type, data }: ActivityItem): ActivityTokenAmount[] {
  const { soldTokens, destinationToken, token, sourceToken = soldTokens?.[0] } = data;
  const isLending = type === 'lendingDeposit' || type === 'lendingWithdrawal';
  const tokens = (isLending ? [destinationToken ?? sourceToken] : [sourceToken, destinationToken, token]).filter(
    (candidate): candidate is ActivityTokenAmount => Boolean(candidate?.symbol ?? candidate?.assetId),
  );
  const keys = tokens.map(({ assetId, symbol }) => assetId ?? symbol);
  return tokens.filter((_, index) => keys.indexOf(keys[index]) === index).slice(0, 2);
}

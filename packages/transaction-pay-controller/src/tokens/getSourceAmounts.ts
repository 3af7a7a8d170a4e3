/*
 * Works out how much of the payment token must be spent for each required token of a transaction.
 * Tokens that need no conversion are dropped first; then either the one token that a withdrawal
 * delivers is described, or each remaining token is priced through its dollar value. An empty
 * array means that there is nothing to convert or no payment token is chosen, while undefined
 * means that at least one amount could not be determined. Balances and rates are read through the
 * messenger on each call, so results follow the current state.
 */
import { isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { POST_QUOTE_TRANSACTION_TYPES } from '../constants';
import type {
  TransactionPayControllerMessenger,
  TransactionPayControllerOptions,
  TransactionPayData,
  TransactionPayRequiredToken,
  TransactionPaySourceAmount,
} from '../types';
import { getTokenBalance, getTokenFiatRate, isNativeToken } from '../utils/tokens';
import { hasPayType } from '../utils/transactions';
import { getStableRate } from './getRequiredTokens';

type Context = Pick<TransactionPayControllerOptions, 'resolveSourceAmount'> & {
  messenger: TransactionPayControllerMessenger;
  transaction: TransactionMeta;
};

/**
 * The amounts of the payment token to spend. Required tokens that are the payment token itself have no entry; undefined
 * while the payment token has no price.
 */
export function getSourceAmounts(data: TransactionPayData, context: Context): TransactionPaySourceAmount[] | undefined {
  const { isPostQuote, paymentToken, tokens } = data;
  const { messenger, transaction } = context;
  if (!paymentToken) return [];
  const due = tokens.filter((token) => {
    // The same token still needs an entry when another account or a provider pays, because it then
    // has to be moved although no swap is needed.
    const isItself = isSameToken(token, paymentToken) && !isPaidByAnother(data, transaction);
    return token.amountRaw !== '0' && !isItself && !(token.skipIfBalance && isHeld(token, context));
  });
  if (isPostQuote) {
    // A withdrawal delivers one token; the other required ones are not converted.
    const delivered = due.find(({ skipIfBalance }) => !skipIfBalance);
    if (!delivered) return [];
    const { address, amountRaw, chainId } = delivered;
    // This balance does not include the delivery yet, so the amount is added below: 5 held and 20
    // delivered give 25.
    const held = getTokenBalance(messenger, transaction.txParams.from, chainId, address);
    return [
      {
        targetTokenAddress: paymentToken.address,
        sourceAmountRaw: amountRaw,
        sourceBalanceRaw: String(BigInt(held) + BigInt(amountRaw)),
        sourceChainId: chainId,
        sourceTokenAddress: address,
      },
    ];
  }
  const amounts = due.flatMap((token) => {
    const sourceAmountRaw = findSourceAmount(token, data, context);
    return sourceAmountRaw ? [{ sourceAmountRaw, targetTokenAddress: token.address }] : [];
  });
  // One unpriced token makes the whole result undefined, so a partial list is never taken for the
  // full cost. If nothing is due, 0 equals 0 and the result is an empty array.
  return amounts.length === due.length ? amounts : undefined;
}

function findSourceAmount(
  { amountUsd }: TransactionPayRequiredToken,
  { isMaxAmount, paymentOverride, paymentToken }: TransactionPayData,
  { messenger, resolveSourceAmount }: Context,
): string | undefined {
  if (!paymentToken) return undefined;
  const { address, balanceRaw, chainId, decimals } = paymentToken;
  const resolved = resolveSourceAmount?.({ isMaxAmount, paymentOverride })?.sourceAmountRaw;
  if (resolved) return resolved;
  // Comes before the rate lookup, so the whole balance can be spent even without a price.
  if (isMaxAmount) return balanceRaw;
  const rate = getTokenFiatRate(messenger, address, chainId) ?? getStableRate(messenger, address, chainId);
  if (!rate) return undefined;
  // Rounded up so that the amount does not fall short: 10 dollars at a rate of 3 with 6 decimals
  // give 3333334.
  return new BigNumber(amountUsd).div(rate.usdRate).shiftedBy(decimals).integerValue(BigNumber.ROUND_UP).toFixed();
}

type Token = Pick<TransactionPayRequiredToken, 'address' | 'chainId'>;

function isSameToken(left: Token, right: Token): boolean {
  if (left.chainId !== right.chainId) return false;
  const { chainId } = left;
  return (
    isSameHex(left.address, right.address) ||
    (isNativeToken(chainId, left.address) && isNativeToken(chainId, right.address))
  );
}

function isPaidByAnother(
  { accountOverride, paymentOverride }: TransactionPayData,
  transaction: TransactionMeta,
): boolean {
  // A withdrawal from the exchange always goes through a provider, even if it arrives as the exchange's own dollar.
  if (paymentOverride !== undefined || hasPayType(transaction, [TransactionType.perpsWithdraw])) return true;
  // Other withdrawals pay any receiver directly.
  if (hasPayType(transaction, POST_QUOTE_TRANSACTION_TYPES)) return false;
  // An override that names the sender itself does not count as another payer.
  return accountOverride !== undefined && !isSameHex(accountOverride, transaction.txParams.from);
}

function isHeld({ address, amountRaw, chainId }: TransactionPayRequiredToken, { messenger, transaction }: Context) {
  // Compared as integers, since as strings "9" would exceed "10"; an exactly equal balance is
  // enough.
  return BigInt(getTokenBalance(messenger, transaction.txParams.from, chainId, address)) >= BigInt(amountRaw);
}

import { type Hex, isSameHex } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import type {
  TransactionPayControllerMessenger,
  TransactionPayControllerOptions,
  TransactionPayData,
  TransactionPayRequiredToken,
  TransactionPaySourceAmount,
} from '../types';
import { readTransfer } from '../utils/paidCalls';
import { getTokenBalance, getTokenFiatRate, isNativeToken } from '../utils/tokens';
import { hasPayType } from '../utils/transactions';
import { getStableRate } from './getRequiredTokens';

type Context = Pick<TransactionPayControllerOptions, 'resolveSourceAmount'> & {
  messenger: TransactionPayControllerMessenger;
  transaction: TransactionMeta;
};

/** How much of which token is to be spent. Nothing for what the payment token itself is. */
export function getSourceAmounts(data: TransactionPayData, context: Context): TransactionPaySourceAmount[] {
  const { isPostQuote, paymentToken, tokens } = data;
  const { messenger, transaction } = context;
  if (!paymentToken) return [];
  const due = tokens.filter((token) => {
    const isItself = isSameToken(token, paymentToken) && !isPaidByAnother(data, transaction);
    return token.amountRaw !== '0' && !isItself && !(token.skipIfBalance && isHeld(token, context));
  });
  if (isPostQuote) {
    // One token is delivered, and the other ones come with it.
    const delivered = due.find(({ skipIfBalance }) => !skipIfBalance);
    if (!delivered) return [];
    const { address, amountRaw, chainId } = delivered;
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
  return due.flatMap((token) => {
    const sourceAmountRaw = findSourceAmount(token, data, context);
    return sourceAmountRaw ? [{ sourceAmountRaw, targetTokenAddress: token.address }] : [];
  });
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
  if (isMaxAmount) return balanceRaw;
  const rate = getTokenFiatRate(messenger, address, chainId) ?? getStableRate(messenger, address, chainId);
  if (!rate) return undefined;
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

const isPaidByAnother = (
  { accountOverride, isPostQuote, paymentOverride }: TransactionPayData,
  transaction: TransactionMeta,
) =>
  paymentOverride !== undefined ||
  // The exchange pays out even what arrives as its own dollar.
  hasPayType(transaction, [TransactionType.perpsWithdraw]) ||
  (accountOverride !== undefined &&
    !isSameHex(accountOverride, transaction.txParams.from) &&
    // What the transaction itself sends to the account is there already.
    !(isPostQuote && isSentTo(accountOverride, transaction)));

const isSentTo = (account: Hex, { nestedTransactions = [], txParams }: TransactionMeta) =>
  [txParams, ...nestedTransactions].some((call) => isSameHex(readTransfer(call)?.recipient, account));

function isHeld({ address, amountRaw, chainId }: TransactionPayRequiredToken, { messenger, transaction }: Context) {
  return BigInt(getTokenBalance(messenger, transaction.txParams.from, chainId, address)) >= BigInt(amountRaw);
}

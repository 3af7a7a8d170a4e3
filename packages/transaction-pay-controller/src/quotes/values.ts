/*
 * Builds and combines the money values that quotes carry, as decimal strings in fiat, dollars and,
 * for token amounts, raw and human units. Sums and conversions go through BigNumber, so no
 * precision is lost to floating point. A quote with nothing to pay is marked by its strategy
 * alone, which is what isNoOpQuote tests.
 */
import type { Hex } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { TransactionPayStrategy } from '../constants';
import type {
  TransactionPayAmount,
  TransactionPayFiatValue,
  TransactionPayPaymentToken,
  TransactionPayQuote,
} from '../types';

const NO_VALUE: TransactionPayFiatValue = { fiat: '0', usd: '0' };
/**
 * Shared by reference between the fields of no-op quotes, so changing one field in place would
 * change the others too.
 */
const NO_AMOUNT: TransactionPayAmount = { ...NO_VALUE, human: '0', raw: '0' };

export function getFiatValueFromUsd(usd: BigNumber, usdToFiatRate: BigNumber): TransactionPayFiatValue {
  // Calling toFixed without arguments keeps exponents out of the strings: 2.5 dollars at a rate of
  // 0.9 gives fiat '2.25'.
  return { usd: usd.toFixed(), fiat: usd.times(usdToFiatRate).toFixed() };
}

/** Adds up amounts in each of their forms: raw, human, fiat and dollars. */
export function sumAmounts(amounts: readonly TransactionPayAmount[]): TransactionPayAmount {
  // Starting from zero makes an empty list add up to '0' in each form.
  const sum = (key: keyof TransactionPayAmount) =>
    amounts.reduce((total, amount) => total.plus(amount[key]), new BigNumber(0)).toFixed();
  return { fiat: sum('fiat'), human: sum('human'), raw: sum('raw'), usd: sum('usd') };
}

/** A quote with nothing to do, for example because the account already holds the required token. */
export function buildNoOpQuote(from: Hex, paymentToken: TransactionPayPaymentToken): TransactionPayQuote<null> {
  const { address, balanceRaw, chainId } = paymentToken;
  return {
    strategy: TransactionPayStrategy.None,
    original: null,
    estimatedDuration: 0,
    dust: NO_VALUE,
    targetAmount: NO_VALUE,
    sourceAmount: NO_AMOUNT,
    fees: {
      nembra: NO_VALUE,
      provider: NO_VALUE,
      sourceNetwork: { estimate: NO_AMOUNT, max: NO_AMOUNT },
      targetNetwork: NO_VALUE,
    },
    request: {
      from,
      sourceBalanceRaw: balanceRaw,
      sourceChainId: chainId,
      sourceTokenAddress: address,
      sourceTokenAmount: '0',
      targetAmountMinimum: '0',
      targetChainId: chainId,
      targetTokenAddress: address,
    },
  };
}

export function isNoOpQuote({ strategy }: Pick<TransactionPayQuote, 'strategy'>): boolean {
  return strategy === TransactionPayStrategy.None;
}

import { BigNumber } from 'bignumber.js';
import type { TransactionPayQuote, TransactionPayQuoteRequest } from '../types';
import { projectLogger } from '../utils/log';
import { isNativeToken } from '../utils/tokens';

/** The gas price moves between two quotes. */
const MOST_ATTEMPTS = 3;
const MORE_PERCENT = 110n;

/** Whether the whole balance of a token is to be spent, and the gas is paid from the same token. */
export function isGasWithinAmount(request: TransactionPayQuoteRequest, { fees }: TransactionPayQuote): boolean {
  const { isMaxAmount, isPostQuote, sourceBalanceRaw, sourceChainId, sourceTokenAddress, sourceTokenAmount } = request;
  if (!isMaxAmount && !isPostQuote) return false;
  if (!isNativeToken(sourceChainId, sourceTokenAddress)) return Boolean(fees.isSourceGasFeeToken);
  return BigInt(sourceBalanceRaw) - BigInt(sourceTokenAmount) < readGasCost(fees);
}

/** Requests a quote for a smaller amount that leaves enough for the gas. Throws when no such amount is found. */
export async function reserveGas<Quote extends TransactionPayQuote>(
  request: TransactionPayQuoteRequest,
  first: Quote,
  ask: (request: TransactionPayQuoteRequest) => Promise<Quote>,
): Promise<Quote> {
  const originalSourceAmount = BigInt(request.sourceTokenAmount);
  const isNative = isNativeToken(request.sourceChainId, request.sourceTokenAddress);
  let gasCostRaw = readGasCost(first.fees);
  for (let attempt = 1; attempt <= MOST_ATTEMPTS; attempt++) {
    const adjustedSourceAmount = originalSourceAmount - gasCostRaw;
    if (adjustedSourceAmount <= 0n) throw new Error('source amount cannot cover source gas fee token');
    projectLogger('Subtracting gas from source', { adjustedSourceAmount, gasCostRaw, originalSourceAmount });
    const quote = await ask({ ...request, sourceTokenAmount: adjustedSourceAmount.toString() });
    if (!isNative && !quote.fees.isSourceGasFeeToken) {
      throw new Error('quote lost source gas fee token eligibility');
    }
    const newCostRaw = readGasCost(quote.fees);
    if (adjustedSourceAmount + newCostRaw <= originalSourceAmount) return quote;
    gasCostRaw = (newCostRaw * MORE_PERCENT) / 100n;
  }
  throw new Error('source gas fee token quote exceeds source amount');
}

const readGasCost = ({ sourceNetwork }: TransactionPayQuote['fees']): bigint =>
  BigInt(new BigNumber(sourceNetwork.max.raw).integerValue(BigNumber.ROUND_CEIL).toFixed());

/*
 * Builds the two transactions of a purchase on the exchange, without sending them. The approval
 * goes to the USDT token and names the exchange as spender; the purchase goes to the exchange
 * itself. Addresses and amounts are checked before encoding, so bad input throws a
 * `VornExchangeError` and yields no transaction.
 */
import { correctedNow } from '@nembra/controller-host';
import { type TransactionParams, TransactionType } from '@nembra/transaction-controller';
import { VORN_EXCHANGE_ABI, VORN_TOKEN_ABI, type VornPublicConfig } from '@nembra/vorn-protocol';
import { encodeFunctionData } from 'viem';
import { assertAddress, assertUint256 } from './decodeResults';
import { VornExchangeError } from './errors';

export type VornExchangeTransaction = { txParams: TransactionParams; type: TransactionType };

/** Builds the approval of exactly this much raw USDT for the exchange. */
export function buildVornExchangeApproval(
  config: VornPublicConfig,
  buyer: string,
  amount: bigint,
): VornExchangeTransaction {
  const [from, to] = [assertAddress(buyer, 'buyer'), assertAddress(config.usdtToken, 'payment token')];
  const args = [assertAddress(config.exchangeAddress, 'exchange'), assertUint256(amount, 'approval')] as const;
  const data = encodeFunctionData({ abi: VORN_TOKEN_ABI, functionName: 'approve', args });
  // The value is zero because the payment is made in tokens, not in the chain's own coin.
  const txParams = { chainId: config.chainHex, data, from, to, value: '0x0' } as const;
  return { txParams, type: TransactionType.tokenMethodApprove };
}

/** Builds the purchase of VORN for raw USDT. `deadline` is in seconds since 1970. */
export function buildVornBuyTransaction(
  config: VornPublicConfig,
  buyer: string,
  paymentAmount: bigint,
  minimum: bigint,
  deadline: number,
): VornExchangeTransaction {
  const [from, to] = [assertAddress(buyer, 'buyer'), assertAddress(config.exchangeAddress, 'exchange')];
  const amounts = [assertUint256(paymentAmount, 'payment'), assertUint256(minimum, 'minimum VORN')] as const;
  // `correctedNow` is in milliseconds, so it is reduced to whole seconds first. At
  // 1,700,000,000,999 ms, a deadline of 1,700,000,000 is refused and 1,700,000,001 is accepted.
  if (!Number.isSafeInteger(deadline) || deadline <= Math.floor(correctedNow() / 1000)) {
    throw new VornExchangeError('QUOTE_EXPIRED', 'VORN exchange deadline has expired');
  }
  // The contract takes these by position: payment, minimum, buyer, deadline.
  const args = [...amounts, from, BigInt(deadline)] as const;
  const data = encodeFunctionData({ abi: VORN_EXCHANGE_ABI, functionName: 'buyVORN', args });
  const txParams = { chainId: config.chainHex, data, from, to, value: '0x0' } as const;
  return { txParams, type: TransactionType.contractInteraction };
}

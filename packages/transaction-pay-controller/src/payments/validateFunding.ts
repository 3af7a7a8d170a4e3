import { toErrorMessage } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger, TransactionPayQuote } from '../types';
import { rpcRequest } from '../utils/rpc';
import { PayError } from './errors';
import { getFundingCalls } from './getFundingCalls';

/** Fails when the special source of a payment has not enough any more: a provider would wait for the money in vain. */
export async function validateFunding(
  { request, sourceAmount }: Pick<TransactionPayQuote, 'request' | 'sourceAmount'>,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<void> {
  const { from, sourceChainId: chainId } = request;
  // It is one call, which stands for itself.
  const [call] = await getFundingCalls(sourceAmount.human, request, transaction, messenger);
  if (!call) return;
  const attempt = (tag: string) =>
    rpcRequest({ messenger, chainId, method: 'eth_call', params: [{ from, to: call.to, data: call.data }, tag] });
  try {
    // The latest block may be one that was seen a while ago. Some nodes know no other.
    await attempt('pending').catch((error) => (isRevert(error) ? Promise.reject(error) : attempt('latest')));
  } catch (error) {
    const message = toErrorMessage(error);
    if (isRevert(error)) throw new PayError(`The source cannot pay any more: ${message}`, 'spent');
    throw new Error(`Cannot validate the source of the payment - ${message}`);
  }
}

const isRevert = (error: unknown) => /revert/i.test(toErrorMessage(error));

import { toErrorMessage } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import type { TransactionPayControllerMessenger, TransactionPayQuote } from '../types';
import { rpcRequest } from '../utils/rpc';
import { PayError } from './errors';
import { getFundingCalls } from './getFundingCalls';

/** Throws when a payment override no longer has enough money: the provider would wait for it in vain. */
export async function validateFunding(
  { request, sourceAmount }: Pick<TransactionPayQuote, 'request' | 'sourceAmount'>,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<void> {
  const { from, sourceChainId: chainId } = request;
  // The override is funded by a single call, which can be simulated alone.
  const [call] = await getFundingCalls(sourceAmount.human, request, transaction, messenger);
  if (!call) return;
  const attempt = (tag: string) =>
    rpcRequest({ messenger, chainId, method: 'eth_call', params: [{ from, to: call.to, data: call.data }, tag] });
  try {
    // "latest" may lag behind, so "pending" is tried first; some nodes support only "latest".
    await attempt('pending').catch((error) => (isRevert(error) ? Promise.reject(error) : attempt('latest')));
  } catch (error) {
    const message = toErrorMessage(error);
    if (isRevert(error)) throw new PayError(`The source cannot pay any more: ${message}`, 'spent');
    throw new Error(`Cannot validate the source of the payment - ${message}`);
  }
}

const isRevert = (error: unknown) => /revert/i.test(toErrorMessage(error));

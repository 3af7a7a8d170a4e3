import { isSameHex, toHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { HANDED_OVER_SECONDS } from '../../constants';
import { isEIP7702Chain, isRelayExecuteEnabled } from '../../flags';
import { getFundingCalls } from '../../payments/getFundingCalls';
import type { TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../../types';
import { normalizeAuthorizationList } from '../../utils/normalizeAuthorizationList';
import { getNetworkClientId } from '../../utils/rpc';
import { log } from './log';
import type { RelayPayQuote } from './quotes';
import { submitRelayExecute } from './relayApi';

/** Whether the service can send the calls for an account that has nothing to pay the network with. */
export function canRelayExecute(
  { from, isPostQuote, sourceChainId }: TransactionPayQuoteRequest,
  { accountSupports7702, messenger, transaction }: ExecuteContext,
): boolean {
  // What is delivered to another account is exchanged there, and that account need not have a coin either.
  const isDeliveredToAnother = isPostQuote && !isSameHex(from, transaction.txParams.from);
  return (
    accountSupports7702 &&
    (isDeliveredToAnother || (!isPostQuote && isSameHex(from, transaction.txParams.from))) &&
    isEIP7702Chain(messenger, sourceChainId) &&
    isRelayExecuteEnabled(messenger)
  );
}

type ExecuteContext = {
  accountSupports7702: boolean;
  messenger: TransactionPayControllerMessenger;
  transaction: TransactionMeta;
};

/**
 * Hands the calls of a quote to the service as one that anybody can make: these, once, and not for long. Fails only
 * before the service has them.
 */
export async function payByExecute(
  { original, request, sourceAmount }: RelayPayQuote,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<void> {
  const { from, sourceChainId: chainId } = request;
  const funding = await getFundingCalls(sourceAmount.human, request, transaction, messenger);
  const calls: TransactionMeta = {
    ...transaction,
    chainId,
    networkClientId: getNetworkClientId(messenger, chainId),
    nestedTransactions: [
      ...funding.map(({ data, to, value }) => ({ data, to, value })),
      ...original.calls.map(({ data, to, value }) => ({ data, to, value: toHex(value) })),
    ],
    txParams: { from },
  };
  const { authorizationList, data, to, value } = await messenger.call(
    'TransactionPayController:getDelegationTransaction',
    { transaction: calls, validForSeconds: HANDED_OVER_SECONDS },
  );
  const submission = submitRelayExecute(messenger, {
    executionKind: 'rawCalls',
    data: {
      chainId: Number(chainId),
      to,
      data,
      value: BigInt(value).toString(),
      ...(authorizationList?.length && { authorizationList: normalizeAuthorizationList(authorizationList) }),
    },
    executionOptions: { referrer: 'nembra', subsidizeFees: true },
    requestId: original.requestId,
  });
  // Refused or not, the calls are out, and can be made until their time is up.
  await submission.catch((error) => log('Nobody knows yet whether the payment has left', error));
}

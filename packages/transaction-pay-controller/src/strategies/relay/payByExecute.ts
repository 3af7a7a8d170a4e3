import { isSameHex, toHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { isEIP7702Chain, isRelayExecuteEnabled } from '../../flags';
import { getFundingCalls } from '../../payments/getFundingCalls';
import type { TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../../types';
import { delegatePaidCalls } from '../../utils/delegatePaidCalls';
import { normalizeAuthorizationList } from '../../utils/normalizeAuthorizationList';
import { getNetworkClientId } from '../../utils/rpc';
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

/** Hands the calls of a quote to the service as one that anybody can make: these, once, and not for long. */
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
  const { authorizationList, data, to, value } = await delegatePaidCalls({ messenger, transaction: calls });
  await submitRelayExecute(messenger, {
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
}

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

/** Whether the service can send the calls for an account that has no coins for the gas. */
export function canRelayExecute(
  { from, isPostQuote, sourceChainId }: TransactionPayQuoteRequest,
  { accountSupports7702, messenger, transaction }: ExecuteContext,
): boolean {
  const isDeliveredByPayer = isPostQuote && isSameHex(from, transaction.txParams.from);
  return (
    accountSupports7702 &&
    !isDeliveredByPayer &&
    isEIP7702Chain(messenger, sourceChainId) &&
    isRelayExecuteEnabled(messenger)
  );
}

/** Whether the account can run calls that another account sends for it. One with another wallet's code cannot. */
export async function acceptsDelegatedCalls(
  { from, sourceChainId }: TransactionPayQuoteRequest,
  messenger: TransactionPayControllerMessenger,
): Promise<boolean> {
  const question = { address: from, chainIds: [sourceChainId] };
  const [support] = await messenger.call('TransactionController:isAtomicBatchSupported', question);
  return support !== undefined && (support.isSupported || !support.delegationAddress);
}

type ExecuteContext = {
  accountSupports7702: boolean;
  messenger: TransactionPayControllerMessenger;
  transaction: TransactionMeta;
};

/**
 * Hands the quote's calls to the service as a delegation that any account can redeem: only these calls, once, and for a
 * short time. Throws only before the service has received them.
 */
export async function payByExecute(
  quote: RelayPayQuote,
  transaction: TransactionMeta,
  messenger: TransactionPayControllerMessenger,
): Promise<void> {
  const { original, request, sourceAmount } = quote;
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
  // Even after an error the service may have the calls, and can execute them until they expire.
  await submission.catch((error) => log('Nobody knows yet whether the payment has left', error));
}

/*
 * Works out who receives the money on the target chain and which calls run there on arrival. The
 * checks go from simple to complex: money that just goes to the account, then a plain token
 * transfer, whose recipient can be paid directly, and last a transaction with other calls, which
 * is delegated and wrapped into actions. Cases that Across cannot carry throw, which fails the
 * quote.
 */
import { type Hex, isSameHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { decodeFunctionData, parseAbi } from 'viem';
import { CHAIN_ID_HYPERCORE } from '../../constants';
import type { TransactionPayControllerMessenger, TransactionPayQuoteRequest } from '../../types';
import { delegatePaidCalls } from '../../utils/delegatePaidCalls';
import { getEffectiveTransactionType, getSingleCall, paysPerpsBridge, readTokenTransfer } from '../../utils/paidCalls';
import type { AcrossAction } from './acrossApi';
import { normalizeAcrossRequest } from './perps';

const REDEEM = 'function redeemDelegations(bytes[] permissionContexts, bytes32[] modes, bytes[] executionCallDatas)';

/**
 * The recipient of the money and the calls that run on arrival: those of the paid transaction, in its sender's name.
 */
export async function getAcrossDestinationForRequest(
  transaction: TransactionMeta,
  received: TransactionPayQuoteRequest,
  from: Hex,
  messenger: TransactionPayControllerMessenger,
): Promise<{ actions: AcrossAction[]; recipient: Hex }> {
  const { isMaxAmount, isPostQuote, targetAmountMinimum, targetChainId, targetTokenAddress } = received;
  const toAccount = { actions: [], recipient: from };
  // Normalized only to find out whether the money ends up on HyperCore, where no calls are
  // attached. The checks below keep using the request as received.
  const target = normalizeAcrossRequest(received, getEffectiveTransactionType(transaction));
  if (isPostQuote || target.targetChainId === CHAIN_ID_HYPERCORE) return toAccount;
  if (paysPerpsBridge(transaction)) throw new Error('A provider cannot pay the exchange for the user');
  const call = getSingleCall(transaction);
  const transfer = readTokenTransfer(call);
  // Paying the recipient of the transfer directly makes the transfer itself unnecessary, so no
  // action is needed. This holds only if the transferred token is the one that arrives.
  if (transfer && isSameHex(transfer.token, targetTokenAddress)) return { actions: [], recipient: transfer.recipient };
  if (!call.data || call.data === '0x') return toAccount;
  // The transaction has a fixed amount, which would not match what arrives.
  if (isMaxAmount) throw new Error('Max amount quotes do not support included transactions');
  if (transaction.chainId !== targetChainId) throw new Error('The transaction is not on the target chain');

  const { authorizationList, data, to } = await delegatePaidCalls({ messenger, transaction });
  // An action has no field for authorizations, so they would be lost on the way.
  if (authorizationList?.length) throw new Error('Across cannot upgrade an account on the target chain');
  const sender = transaction.txParams.from;
  // An action takes a signature and separate argument values instead of encoded data, so the call
  // is decoded again. Decoding throws if the data is not a call of this function.
  const { args } = decodeFunctionData({ abi: parseAbi([REDEEM]), data });
  // The order matters: the transfer first gives the sender the required minimum, and the redeemed
  // calls can then spend it.
  return {
    recipient: sender,
    actions: [
      createAction(targetTokenAddress, 'function transfer(address to, uint256 value)', [sender, targetAmountMinimum]),
      createAction(to, REDEEM, args as unknown as string[][]),
    ],
  };
}

const createAction = (target: Hex, functionSignature: string, values: (string | string[])[]): AcrossAction => ({
  target,
  functionSignature,
  args: values.map((value) => ({ value, populateDynamically: false })),
  value: '0',
  isNativeTransfer: false,
  populateCallValueDynamically: false,
});

/*
 * Replaces an unsent payment with a new batch built from its metadata. A leftover transaction that
 * is still approved or signed is marked as dropped first, so that it does not stay pending beside
 * its replacement. The new batch needs no second approval in the wallet.
 */
import { type Hex, ORIGIN_NEMBRA } from '@nembra/primitives';
import {
  type BatchCall,
  type NestedTransaction,
  type TransactionMeta,
  TransactionStatus,
} from '@nembra/transaction-controller';
import { EngineHolder } from '~/core/Engine/holder';

type BatchTransaction = NestedTransaction & { isAfter?: boolean };

const UNSENT: readonly TransactionStatus[] = [TransactionStatus.approved, TransactionStatus.signed];

/** Creates a payment again, with the rest of its batch. Call it only if the payment was not sent. */
export async function retrySendTransaction(transactionMeta: TransactionMeta): Promise<void> {
  const { TransactionController } = EngineHolder.context;
  const { id, networkClientId, txParams, type } = transactionMeta;
  // Looked up again by id because the passed metadata may be older than the controller's state.
  const held = TransactionController.state.transactions.find((transaction) => transaction.id === id);
  if (held && UNSENT.includes(held.status)) {
    try {
      TransactionController.updateTransaction(
        { ...held, status: TransactionStatus.dropped },
        'HW send retry — dropping orphan parent tx',
      );
    } catch {
      // The old transaction has already ended.
    }
  }

  // Only an explicit false puts a call before the payment. For example, A with false and B without
  // a value give A, payment, B.
  const others = (transactionMeta.batchTransactions ?? []) as BatchTransaction[];
  const { data, gas, maxFeePerGas, maxPriorityFeePerGas, to, value } = txParams;
  await TransactionController.addTransactionBatch({
    from: txParams.from as Hex,
    networkClientId,
    origin: ORIGIN_NEMBRA,
    isInternal: true,
    requireApproval: false,
    disableHook: false,
    disableSequential: true,
    disable7702: true,
    transactions: [
      ...others.filter(({ isAfter }) => isAfter === false).map(toCall),
      { params: { data, gas, maxFeePerGas, maxPriorityFeePerGas, to, value }, type },
      ...others.filter(({ isAfter }) => isAfter !== false).map(toCall),
    ],
  });
}

/**
 * The order of the list already expresses isAfter, so it is left out of the call.
 */
const toCall = ({ isAfter: _isAfter, type, ...params }: BatchTransaction): BatchCall => ({ params, type });

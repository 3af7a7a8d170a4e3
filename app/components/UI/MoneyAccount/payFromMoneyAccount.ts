import type { TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { chooseMoneyAccount } from '~/components/UI/TransactionPay';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { resolveTransactionType } from '~/util/pay';

const ADDED = 'TransactionController:unapprovedTransactionAdded';

/** Runs what asks for a deposit of another area, and has the money account pay for it. The user sees both, and may choose anew. */
export async function payFromMoneyAccount(type: TransactionType, begin: () => Promise<unknown>): Promise<void> {
  const { controllerMessenger } = EngineHolder;
  const stop = () => controllerMessenger.unsubscribe(ADDED, onAdded);
  const onAdded = (transaction: TransactionMeta) => {
    if (!resolveTransactionType(transaction, [type])) return;
    stop();
    chooseMoneyAccount(transaction.id).catch((error) =>
      AppLogger.log('The money account could not be chosen for a payment', error),
    );
  };
  controllerMessenger.subscribe(ADDED, onAdded);
  try {
    await begin();
  } finally {
    stop();
  }
}

import type { TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { chooseMoneyAccount } from '~/components/UI/TransactionPay';
import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';
import { resolveTransactionType } from '~/util/pay';

const ADDED = 'TransactionController:unapprovedTransactionAdded';

/**
 * Runs `begin`, which creates a deposit in another area, and selects the money account to pay for it. The user can
 * change this in the confirmation.
 */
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

import { type ToastOptions, toast } from '@nembra/design-system';
import type { TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { useEffect, useRef } from 'react';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { AppLogger } from '~/util/logger';

type Messages = { [Status in TransactionStatus]?: (transaction: TransactionMeta) => ToastOptions };

/** Shows one toast for each change of status of a feature's transactions. */
export function useTransactionToasts(isMeant: (transaction: TransactionMeta) => boolean, messages: Messages): void {
  const latest = useRef({ isMeant, messages });
  latest.current = { isMeant, messages };
  useEffect(() => {
    const told = new Set<string>();
    const tell = ({ transactionMeta }: { transactionMeta: TransactionMeta }) => {
      const { id, paysFor, status } = transactionMeta;
      const describe = latest.current.messages[status];
      // The payment that a step belongs to has its own messages. A confirmed step does not mean that the money is there.
      if (!describe || paysFor || told.has(`${id} ${status}`) || !latest.current.isMeant(transactionMeta)) return;
      told.add(`${id} ${status}`);
      try {
        // Update the store first: the message may read from it, and it follows the controllers one frame later.
        EngineService.flushState();
        toast(describe(transactionMeta));
      } catch (error) {
        AppLogger.error(error, 'A message about a payment could not be written');
      }
    };
    const { controllerMessenger } = Engine;
    controllerMessenger.subscribe('TransactionController:transactionStatusUpdated', tell);
    return () => controllerMessenger.unsubscribe('TransactionController:transactionStatusUpdated', tell);
  }, []);
}

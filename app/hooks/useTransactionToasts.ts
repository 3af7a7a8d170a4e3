import { type ToastOptions, toast } from '@nembra/design-system';
import type { TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { useEffect, useRef } from 'react';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { AppLogger } from '~/util/logger';

type Messages = { [Status in TransactionStatus]?: (transaction: TransactionMeta) => ToastOptions };

/** Tells what becomes of the transactions of an area, each thing once. */
export function useTransactionToasts(isMeant: (transaction: TransactionMeta) => boolean, messages: Messages): void {
  const latest = useRef({ isMeant, messages });
  latest.current = { isMeant, messages };
  useEffect(() => {
    const told = new Set<string>();
    const tell = ({ transactionMeta }: { transactionMeta: TransactionMeta }) => {
      const { id, status } = transactionMeta;
      const describe = latest.current.messages[status];
      if (!describe || told.has(`${id} ${status}`) || !latest.current.isMeant(transactionMeta)) return;
      told.add(`${id} ${status}`);
      try {
        // The words may read from the store, which follows the controllers a frame later.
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

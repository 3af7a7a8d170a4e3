import { Button, Dialog } from '@nembra/design-system';
import type { TransactionBatchMeta } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectSentStepCount } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { describeBatchStop } from '~/util/describeBatchStop';

/**
 * Says how far a batch of calls has come that has stopped half way, also if a lock or the end of the app has stopped
 * it.
 */
export function StoppedBatch({ batch }: { batch: TransactionBatchMeta }) {
  const { id, stopReason, transactions } = batch;
  const sent = useSelector((state: RootState) => selectSentStepCount(state, id));
  const close = () => EngineHolder.context.TransactionController.forgetStoppedBatch(id);
  const progress = strings('confirm.failure.batch.description', { sent, count: transactions.length });
  return (
    <Dialog
      title={strings('confirm.failure.batch.title')}
      description={stopReason ? `${describeBatchStop(stopReason)} ${progress}` : progress}
      onDismiss={close}
    >
      <Button isFullWidth onPress={close}>
        {strings('controls.ok')}
      </Button>
    </Dialog>
  );
}

import { Button, Dialog } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectIsCovered } from '~/selectors/navigation';
import { selectSentStepCount, selectStoppedBatch } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { describeBatchStop } from '~/util/describeBatchStop';

/**
 * Says how far a batch of calls has come that has stopped half way, also if a lock or the end of the app has stopped
 * it. Mount it once, above the screens.
 */
export function StoppedBatch() {
  const batch = useSelector(selectStoppedBatch);
  const sent = useSelector((state: RootState) => selectSentStepCount(state, batch?.id));
  const isHidden = useSelector((state: RootState) => !selectIsUnlocked(state) || selectIsCovered(state));
  if (!batch || isHidden) return null;

  const { id, stopReason, transactions } = batch;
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

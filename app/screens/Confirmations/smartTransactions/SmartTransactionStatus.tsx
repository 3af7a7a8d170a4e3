import { Button, ProgressRuler, Text, TextColor, TitleAlert, useTailwind } from '@nembra/design-system';
import type { Json } from '@nembra/primitives';
import { isFinalStatus, type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectTransactionMetadataById } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { describeOrigin } from '../names/describeOrigin';
import { SmartTransactionStatusSelectorsIDs as ids } from '../testIds';
import { useRemainingTime } from './useRemainingTime';

export type SmartTransactionStatusProps = {
  requestState?: Record<string, Json>;
  origin: string;
  /** Closes the screen. The payment continues. */
  onConfirm(): void;
};

/** The status of a site's payment that is sent through a relay. */
export function SmartTransactionStatus({ requestState = {}, origin, onConfirm }: SmartTransactionStatusProps) {
  const tw = useTailwind();
  const { chainId, creationTime, transactionId } = requestState;
  const transaction = useSelector((state: RootState) => selectTransactionMetadataById(state, String(transactionId)));
  const phase = getPhase(transaction);
  const { timeLeftForPendingStxInSec, stxDeadlineSec, isStxPastEstimatedDeadline } = useRemainingTime({
    creationTime: typeof creationTime === 'number' ? creationTime : undefined,
    isStxPending: phase === 'pending',
    chainId: String(chainId),
  });
  const site = describeOrigin(origin);
  const isLate = phase === 'pending' && isStxPastEstimatedDeadline;
  return (
    <View style={tw('gap-4')} testID={ids.CONTAINER}>
      <TitleAlert
        severity={SEVERITIES[isLate ? 'late' : phase]}
        title={strings(`smart_transactions.${isLate ? 'late' : phase}.title`)}
      />
      <Text color={TextColor.TextAlternative}>
        {strings(`smart_transactions.${isLate ? 'late' : phase}.description`, { site })}
      </Text>
      {phase === 'pending' ? (
        <ProgressBar percentComplete={(1 - timeLeftForPendingStxInSec / stxDeadlineSec) * 100} />
      ) : null}
      <Button size="lg" variant="secondary" isFullWidth onPress={onConfirm} testID={ids.CLOSE_BUTTON}>
        {strings('smart_transactions.close')}
      </Button>
    </View>
  );
}

const SEVERITIES = { pending: 'info', late: 'warning', sent: 'success', failed: 'danger' } as const;

function getPhase(transaction: TransactionMeta | undefined): 'pending' | 'sent' | 'failed' {
  if (transaction?.status === TransactionStatus.confirmed) return 'sent';
  return transaction && isFinalStatus(transaction.status) ? 'failed' : 'pending';
}

/** Shows how much of the expected time has passed. */
export function ProgressBar({ percentComplete }: { percentComplete: number }) {
  return (
    <ProgressRuler
      progress={percentComplete / 100}
      fields={6}
      ticksPerField={10}
      accessibilityLabel={strings('smart_transactions.progress')}
    />
  );
}

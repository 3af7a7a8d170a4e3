import { Skeleton, Text, TextColor, TextVariant } from '@nembra/design-system';
import { readApproval, type SimulationData, type TransactionMeta } from '@nembra/transaction-controller';
import { useEffect } from 'react';
import { useDispatch } from 'react-redux';
import { updateConfirmationMetric } from '~/actions/confirmationMetrics';
import { strings } from '~/locales/i18n';
import { isDappOrigin } from '~/util/origins';
import { useTokenAmount } from '../amounts/TransferProvider';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { useRequestedCalls } from '../request/useRequestedCalls';
import { useTransactionMetadataOrThrow } from '../request/useTransactionMetadataRequest';
import { InfoRow } from '../rows/InfoRow';
import { InPortions } from '../rows/InPortions';
import { BalanceChangeRow } from './BalanceChangeRow';
import { isJustTheTransfer, toBalanceChanges } from './balanceChanges';
import { ErrorContent, SimulationDetailsLayout, SimulationWarning } from './SimulationDetailsLayout';
import { useIsSimulating } from './useIsSimulating';
import { useLoadingTime } from './useLoadingTime';

/** The simulated balance changes of the transaction. For a plain transfer, shown only if they differ from it. */
export function SimulationDetails() {
  const transaction = useTransactionMetadataOrThrow();
  const transfer = useTokenAmount();
  const isSimulating = useIsSimulating();
  useSimulationMetrics(transaction);
  const { simulationData: data } = transaction;
  if (transfer && (!data || (!data.error && isJustTheTransfer(toBalanceChanges(data), transfer)))) return null;
  return (
    <SimulationDetailsLayout>
      {data || isSimulating ? (
        <SimulatedChanges data={data} />
      ) : (
        <SimulationWarning text={strings('simulation_details.switched_off')} />
      )}
    </SimulationDetailsLayout>
  );
}

export function SimulatedChanges({ data }: { data?: SimulationData }) {
  if (data?.error) return <ErrorContent error={data.error} />;
  const changes = data && toBalanceChanges(data);
  if (changes?.length) {
    const rows = changes.map((change, position) => ({ change, position }));
    return (
      <InPortions>
        {rows.map(({ change, position }) => (
          <BalanceChangeRow key={position} change={change} />
        ))}
      </InPortions>
    );
  }
  return (
    <>
      <InfoRow label={strings('simulation_details.title')}>
        {changes ? strings('simulation_details.no_balance_changes') : <Skeleton width={120} height={24} />}
      </InfoRow>
      {changes ? <KeptElsewhere /> : null}
    </>
  );
}

/** Says that a simulation covers balances only: savings, stakes and positions are recorded in their own contracts. */
function KeptElsewhere() {
  const { origin } = useConfirmationRequest();
  const mayMoveThem = useRequestedCalls().some(
    (call) => call.to && call.data && call.data !== '0x' && !readApproval(call),
  );
  if (!mayMoveThem || !isDappOrigin(origin)) return null;
  return (
    <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pb-2">
      {strings('simulation_details.kept_elsewhere')}
    </Text>
  );
}

function useSimulationMetrics({ id, simulationData }: TransactionMeta): void {
  const dispatch = useDispatch();
  const { loadingTime, setLoadingComplete } = useLoadingTime();
  useEffect(() => {
    if (simulationData) setLoadingComplete();
  }, [simulationData, setLoadingComplete]);
  useEffect(() => {
    if (!id || loadingTime === undefined) return;
    dispatch(updateConfirmationMetric({ id, params: { properties: { simulation_latency: loadingTime } } }));
  }, [dispatch, id, loadingTime]);
}

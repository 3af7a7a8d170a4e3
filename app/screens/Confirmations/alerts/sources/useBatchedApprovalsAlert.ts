/*
 * Finds the steps of a batch that grant approvals and names them by number in a single warning.
 * The calls come from the batch's metadata or, failing that, from the nested transactions of a
 * single one. With neither, the list is empty and there is no alert.
 */
import { readApproval, unfoldCall } from '@nembra/transaction-controller';
import { getPunctuation } from '~/locales/getPunctuation';
import { strings } from '~/locales/i18n';
import { useIsOwnBatch } from '../../request/useIsOwnBatch';
import {
  useTransactionBatchesMetadata,
  useTransactionMetadataRequest,
} from '../../request/useTransactionMetadataRequest';
import { type Alert, AlertKeys, Severity } from '../types';

/** Warns of approvals in a batch: a simulation does not show them, and their steps may be far down the screen. */
export function useBatchedApprovalsAlert(): Alert[] {
  const isOwnBatch = useIsOwnBatch();
  const nested = useTransactionMetadataRequest()?.nestedTransactions;
  const calls = useTransactionBatchesMetadata()?.transactions.map(({ params }) => params) ?? nested ?? [];
  // A call may contain others, so each unfolded part is checked. One approval among them marks the
  // step.
  const permits = (call: (typeof calls)[number]) => unfoldCall(call).some((part) => readApproval(part));
  // Steps are counted from 1 for the reader: approvals at indexes 0 and 2 are reported as steps 1
  // and 3.
  const steps = calls.flatMap((call, index) => (permits(call) ? [index + 1] : []));
  if (steps.length === 0 || isOwnBatch) return [];
  return [
    {
      key: AlertKeys.BatchedApprovals,
      severity: Severity.Warning,
      title: strings('alert_system.batched_approvals.title'),
      message: strings('alert_system.batched_approvals.message', { steps: steps.join(getPunctuation().comma) }),
    },
  ];
}

import type { SecurityAlertResponse } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { ResultType } from '~/constants/securityAlerts';
import { selectSecurityAlertResponseByConfirmationId } from '~/selectors/securityAlerts';
import type { RootState } from '~/store/types';
import { useSignatureRequest } from '../../request/useSignatureRequest';
import {
  useTransactionBatchesMetadata,
  useTransactionMetadataRequest,
} from '../../request/useTransactionMetadataRequest';
import { selectBatchVerdict } from './useBatchScreening';

export function useSecurityAlertResponse(): { securityAlertResponse?: SecurityAlertResponse } {
  const transaction = useTransactionMetadataRequest();
  const signature = useSignatureRequest();
  const batch = useTransactionBatchesMetadata();
  const own = transaction?.securityAlertResponse;
  const id = transaction?.id ?? signature?.securityAlertId;
  const stored = useSelector(
    (state: RootState) =>
      (batch && selectBatchVerdict(state, batch)) ??
      selectSecurityAlertResponseByConfirmationId(state, id) ??
      // A transaction that was screened before it had an id only refers to its result by `securityAlertId`.
      selectSecurityAlertResponseByConfirmationId(state, own?.securityAlertId?.toString()),
  );
  // The store has the newest result; the one in the record may date from before an edit.
  return { securityAlertResponse: stored ?? (own?.result_type ? (own as SecurityAlertResponse) : undefined) };
}

export function useIsBeingScreened(): boolean {
  return useSecurityAlertResponse().securityAlertResponse?.result_type === ResultType.RequestInProgress;
}

export function useIsKnownTheft(): boolean {
  return useSecurityAlertResponse().securityAlertResponse?.result_type === ResultType.Malicious;
}

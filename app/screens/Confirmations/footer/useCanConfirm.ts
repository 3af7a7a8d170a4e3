import { UserFeeLevel } from '@nembra/transaction-controller';
import { useIsBeingScreened } from '../alerts/security/useSecurityAlertResponse';
import { useTokenAmount } from '../amounts/TransferProvider';
import { useApproveTransactionData } from '../approvals/useApproveTransactionData';
import { useConfirmationContext } from '../ConfirmationContext';
import { useIsGaslessLoading } from '../fees/gasless';
import { useIsPaidByProvider } from '../request/useIsPaidByProvider';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { useIsSimulating } from '../simulation/useIsSimulating';
import { useAreSignedTokensPending } from '../typedData/useAreSignedTokensPending';
import { useHold } from '../useHold';

/** After this time, a silent gas service no longer blocks the payment. */
const ESTIMATES_WAIT_MS = 10_000;

/** Whether the request can be confirmed: its amount, fee and verdict must be visible, and not have changed just now. */
export function useCanConfirm(): boolean {
  const { isHeld, isTransactionValueUpdating } = useConfirmationContext();
  const transfer = useTokenAmount();
  const transaction = useTransactionMetadataRequest();
  const approval = useApproveTransactionData();
  const { isGaslessLoading } = useIsGaslessLoading();
  const isSimulating = useIsSimulating();
  const isBeingScreened = useIsBeingScreened();
  const areSignedTokensPending = useAreSignedTokensPending();
  const isPaidByProvider = useIsPaidByProvider();
  const isEarly = useHold(ESTIMATES_WAIT_MS);

  const isReady = !isHeld && !isTransactionValueUpdating && !isBeingScreened;
  // The cost is then part of the quotes, for which the view waits.
  if (isPaidByProvider) return isReady;

  // Only the simulation shows what a call takes from the account.
  const lacksAmount = transfer
    ? transfer.asset.isPending
    : isSimulating || approval?.isLoading || areSignedTokensPending;
  const lacksFee = isGaslessLoading || (transaction && !transaction.txParams.gas);
  // Without the gas estimates, a site's fee cannot be compared with the market.
  const isFeeOfSite = transaction?.userFeeLevel === UserFeeLevel.DAPP_SUGGESTED;
  const isFeeUnjudged = isFeeOfSite && !transaction.gasFeeEstimatesLoaded && isEarly;
  return isReady && !lacksAmount && !lacksFee && !isFeeUnjudged;
}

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

/** A service that is silent for longer must not keep the user from paying. */
const ESTIMATES_WAIT_MS = 10_000;

/** Nobody confirms an amount, a fee or a verdict that is not on the screen yet, or has only just come there. */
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
  // What it costs then stands in the quotes, which the view waits for.
  if (isPaidByProvider) return isReady;

  // Of a call, only the trial run tells what leaves.
  const lacksAmount = transfer
    ? transfer.asset.isPending
    : isSimulating || approval?.isLoading || areSignedTokensPending;
  const lacksFee = isGaslessLoading || (transaction && !transaction.txParams.gas);
  // Only beside the estimates does it show whether a site asks for many times the usual fee.
  const isFeeOfSite = transaction?.userFeeLevel === UserFeeLevel.DAPP_SUGGESTED;
  const isFeeUnjudged = isFeeOfSite && !transaction.gasFeeEstimatesLoaded && isEarly;
  return isReady && !lacksAmount && !lacksFee && !isFeeUnjudged;
}

import { HardwareWalletsSwapsStepKind } from '@nembra/bridge-controller';
import { toast } from '@nembra/design-system';
import { type ApprovalRequest, isSameHex, isUserRejection, type Json, ORIGIN_NEMBRA } from '@nembra/primitives';
import { isPayment, type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { useDispatch } from 'react-redux';
import { resetHardwareWalletsSwaps } from '~/actions/bridge';
import { EngineHolder } from '~/core/Engine/holder';
import { getBundledFeeTransfer, paysWithToken } from '~/core/RelayedPayments';
import { strings } from '~/locales/i18n';
import {
  navigateToActivityAfterConfirmation,
  useCurrentApprovalRequest,
  useTransactionMetadataRequest,
} from '~/screens/Confirmations';
import { isHardwareAccount } from '~/util/address';
import { AppLogger } from '~/util/logger';
import { retrySendTransaction } from './retrySendTransaction';
import { areHardwareStepsShown, closeHardwareSteps, submitOnDevice } from './submitOnDevice';

const { FeeTransfer, Transaction } = HardwareWalletsSwapsStepKind;

const OUT: readonly unknown[] = [TransactionStatus.submitted, TransactionStatus.confirmed];

/**
 * For a payment whose fee is paid with a token: the device signs both, and they are sent together. Returns a function
 * that wraps the submission of a confirmation. All other requests are submitted unchanged.
 */
export function useHardwareWalletSubmit(): (submit: () => Promise<void>) => Promise<void> {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const dispatch = useDispatch();
  const { approvalRequest } = useCurrentApprovalRequest();
  const transaction = useTransactionMetadataRequest();

  return async (submit) => {
    const send = getMatchingDeferredApproval(approvalRequest, transaction?.id) && transaction;
    const token = send && isSendOfDevice(send) ? findFeeToken(send) : undefined;
    if (!send || !token) return submit();

    const flow = {
      fromAddress: send.txParams.from,
      steps: [{ kind: Transaction }, { kind: FeeTransfer, symbol: token.symbol }],
      sendId: send.id,
      isOverlay: true,
    };
    const complete = () => completeHwSwapSuccess({ dispatch, navigation });
    const batchTransactions = [...(send.batchTransactions ?? []), getBundledFeeTransfer(send, token) as Json];
    const retry = async () => {
      const { transactions } = EngineHolder.context.TransactionController.state;
      // The payment may have been sent after all, and must not be paid twice.
      if (transactions.some(({ id, status }) => id === send.id && OUT.includes(status))) return complete();
      try {
        await submitOnDevice({ ...flow, submit: () => retrySendTransaction({ ...send, batchTransactions }), retry });
        complete();
      } catch (error) {
        if (isUserRejection(error)) return;
        AppLogger.error(error, 'A payment was not sent');
        // A relay may still send the old payment, so do not offer an automatic retry: the next attempt is a new
        // payment.
        closeHardwareSteps();
        toast({ title: strings('bridge.hardware_wallet_progress.send_stopped'), severity: 'danger' });
      }
    };
    try {
      await submitOnDevice({ ...flow, submit, retry });
      complete();
    } catch (error) {
      // The screen below shows the error.
      if (!isUserRejection(error)) closeHardwareSteps();
      throw error;
    }
  };
}

function isSendOfDevice({ origin, txParams, type }: TransactionMeta): boolean {
  return origin === ORIGIN_NEMBRA && isPayment(type) && isHardwareAccount(txParams.from);
}

const findFeeToken = ({ gasFeeTokens, selectedGasFeeToken }: TransactionMeta) =>
  paysWithToken({ selectedGasFeeToken })
    ? gasFeeTokens?.find(({ tokenAddress }) => isSameHex(tokenAddress, selectedGasFeeToken))
    : undefined;

/** The approval request of this transaction, and never another one that is open meanwhile. */
function getMatchingDeferredApproval(
  approval: ApprovalRequest | undefined,
  approvalId: string | undefined,
): ApprovalRequest | undefined {
  return approvalId !== undefined && approval?.id === approvalId ? approval : undefined;
}

type Completion = { dispatch: ReturnType<typeof useDispatch>; navigation: NavigationProp<ParamListBase> };

/** Closes the steps after success. The transaction's own notification shows its progress. */
function completeHwSwapSuccess({ dispatch, navigation }: Completion): void {
  // If the user has left the steps or locked the wallet, do not navigate.
  const isWatched = areHardwareStepsShown();
  dispatch(resetHardwareWalletsSwaps());
  if (isWatched) navigateToActivityAfterConfirmation(navigation);
}

import { ApprovalType } from '@nembra/primitives';
import { TransactionType } from '@nembra/transaction-controller';
import { lendingView, stakeClaimView, stakeDepositView, stakeWithdrawalView } from '~/components/UI/Earn';
import { useHardwareWalletSubmit } from '~/components/UI/HardwareSteps';
import { kusdClaimView, kusdConversionView } from '~/components/UI/Kusd';
import { moneyAccountDepositView } from '~/components/UI/Money';
import { moneyAccountWithdrawView } from '~/components/UI/MoneyAccount';
import {
  InstallMoxelApproval,
  MoxelAccountCustomNameApproval,
  MoxelDialogApproval,
  MoxelInsights,
  useMoxelInsightAlerts,
} from '~/components/UI/Moxels';
import {
  perpsDepositAndOrderView,
  perpsDepositView,
  perpsWithdrawView,
  usePerpsDepositAlert,
} from '~/components/UI/Perps';
import { PredictClaimLoader, predictClaimView, predictDepositView, predictWithdrawView } from '~/components/UI/Predict';
import {
  auxiliaryFundsView,
  CustomAmountLoader,
  CustomAmountProvider,
  useAccountNoFundsAlert,
  useHeadlessBuyErrorAlert,
  useTransactionPayAlerts,
} from '~/components/UI/TransactionPay';
import { VornPaymentNotice } from '~/components/UI/VornProgramme';
import { ConnectApproval, PermissionApproval } from '~/screens/Permissions';
import { type Hubs, OWN } from '~/util/tables';

export const CONFIRM_TABLES: Hubs['confirm'] = {
  views: {
    [TransactionType.simpleSend]: OWN,
    [TransactionType.tokenMethodTransfer]: OWN,
    [TransactionType.tokenMethodTransferFrom]: OWN,
    [TransactionType.tokenMethodSafeTransferFrom]: OWN,
    [TransactionType.lendingDeposit]: () => lendingView,
    [TransactionType.lendingWithdraw]: () => lendingView,
    [TransactionType.stakingDeposit]: () => stakeDepositView,
    [TransactionType.stakingUnstake]: () => stakeWithdrawalView,
    [TransactionType.stakingClaim]: () => stakeClaimView,
    [TransactionType.perpsDeposit]: () => perpsDepositView,
    [TransactionType.perpsDepositAndOrder]: () => perpsDepositAndOrderView,
    [TransactionType.perpsWithdraw]: () => perpsWithdrawView,
    [TransactionType.predictDeposit]: () => predictDepositView,
    [TransactionType.predictWithdraw]: () => predictWithdrawView,
    [TransactionType.predictClaim]: () => predictClaimView,
    [TransactionType.auxiliaryFunds]: () => auxiliaryFundsView,
    [TransactionType.kusdConversion]: () => kusdConversionView,
    [TransactionType.kusdClaim]: () => kusdClaimView,
    [TransactionType.moneyAccountDeposit]: () => moneyAccountDepositView,
    [TransactionType.moneyAccountWithdraw]: () => moneyAccountWithdrawView,
  },
  loaders: {
    customAmount: () => CustomAmountLoader,
    predictClaim: () => PredictClaimLoader,
    transfer: OWN,
  },
  providers: {
    transfer: OWN,
    customAmount: () => CustomAmountProvider,
  },
  alerts: {
    securityVerdict: OWN,
    domainMismatch: OWN,
    tradingRights: OWN,
    // Place this before the alerts for a missing balance: a user who only adds funds would still lose the deposit.
    perpsDeposit: () => usePerpsDepositAlert,
    transfer: OWN,
    accountNoFunds: () => useAccountNoFundsAlert,
    headlessBuyError: () => useHeadlessBuyErrorAlert,
    pay: () => useTransactionPayAlerts,
    insufficientBalance: OWN,
    originTrust: OWN,
    addressTrust: OWN,
    gasEstimateFailed: OWN,
    batchedApprovals: OWN,
    accountTypeUpgrade: OWN,
    moxelInsights: () => useMoxelInsightAlerts,
  },
  submissions: {
    hardwareWallet: () => useHardwareWalletSubmit,
  },
  sheets: {
    [ApprovalType.RequestPermissions]: () => PermissionApproval,
    [ApprovalType.ConnectAccounts]: () => ConnectApproval,
    [ApprovalType.MoxelConnect]: () => InstallMoxelApproval,
    [ApprovalType.MoxelInstall]: () => InstallMoxelApproval,
    [ApprovalType.MoxelUpdate]: () => InstallMoxelApproval,
    [ApprovalType.MoxelInstallResult]: () => InstallMoxelApproval,
    [ApprovalType.MoxelDialogAlert]: () => MoxelDialogApproval,
    [ApprovalType.MoxelDialogConfirmation]: () => MoxelDialogApproval,
    [ApprovalType.MoxelDialogDefault]: () => MoxelDialogApproval,
    [ApprovalType.ShowNameMoxelAccount]: () => MoxelAccountCustomNameApproval,
  },
  rows: {
    alertBanner: OWN,
    vornPayment: () => VornPaymentNotice,
    view: OWN,
    moxelInsights: () => MoxelInsights,
  },
};

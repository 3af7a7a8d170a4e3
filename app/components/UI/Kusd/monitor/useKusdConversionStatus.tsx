import { IconColor, Spinner, type ToastOptions } from '@nembra/design-system';
import { hasTransactionType, type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { useTransactionToasts } from '~/hooks/useTransactionToasts';
import { strings } from '~/locales/i18n';

const isConversion = (transaction: TransactionMeta) =>
  hasTransactionType(transaction, [TransactionType.kusdConversion]);

const describeFailure = (): ToastOptions => ({
  severity: 'danger',
  title: strings('earn.kusd_conversion.toast.failed'),
  description: strings('earn.kusd_conversion.toast.failed_text'),
});

/** Shows the progress of a conversion in toasts, on whichever screen the user is. */
export function useKusdConversionStatus(): void {
  useTransactionToasts(isConversion, {
    approved: () => ({
      startAccessory: <Spinner color={IconColor.PrimaryInverse} />,
      title: strings('earn.kusd_conversion.toast.in_progress'),
    }),
    confirmed: () => ({ severity: 'success', title: strings('earn.kusd_conversion.toast.success') }),
    failed: describeFailure,
    dropped: describeFailure,
  });
}

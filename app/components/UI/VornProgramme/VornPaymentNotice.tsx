import { BannerAlert, BannerAlertSeverity } from '@nembra/design-system';
import { isObject } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { getVornReturnToSourceStage, isVornOrderBurnTransaction } from '~/util/vorn';
import { VORN_EARNING_STEPS, type VornTransferInformation } from '~/util/vorn/transactions';
import { writeAmount } from '~/util/vorn/write-amounts';
import { VornProgrammeSelectorsIDs } from './testIds';

/** Shown on the confirmation of a transaction that the programme's pages have started: says what it is for. */
export function VornPaymentNotice() {
  const transaction = useTransactionMetadataRequest();
  const stage = getVornReturnToSourceStage(transaction?.actionId);
  const information = transaction?.transferInformation as Partial<VornTransferInformation> | undefined;
  const isOrder = stage === 'order-payment';
  const lines = [
    isOrder ? describePayment(information?.payment) : stage && describeStep(information),
    isOrder && isVornOrderBurnTransaction(transaction) ? strings('vorn.payment.burned') : undefined,
  ].filter(Boolean);
  if (lines.length === 0) return null;
  return (
    <BannerAlert
      severity={BannerAlertSeverity.Neutral}
      description={lines.join(' ')}
      twClassName="mb-6"
      testID={VornProgrammeSelectorsIDs.PAYMENT}
    />
  );
}

/** Position of the payment, such as the first of two. */
function describePayment(payment: unknown): string {
  const { position, count } = isObject(payment) ? payment : {};
  if (!(Number(count) > 1)) return strings('vorn.payment.only');
  return strings('vorn.payment.of_order', { position: String(position), count: String(count) });
}

function describeStep({ step, amount, decimals, received }: Partial<VornTransferInformation> = {}) {
  const known = VORN_EARNING_STEPS.find((one) => one === step);
  if (!known || amount === undefined || decimals === undefined) return undefined;
  return strings(`vorn.step.${known}`, {
    amount: writeAmount(amount, decimals),
    received: received ? `${writeAmount(received.amount, received.decimals)} ${received.symbol}` : '',
  });
}

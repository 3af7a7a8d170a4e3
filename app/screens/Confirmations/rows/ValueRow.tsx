import type { Hex } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { useNativeCurrency } from '../amounts/useNativeCurrency';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { ConfirmationRowComponentIDs } from '../testIds';
import { InfoRow } from './InfoRow';
import { InfoValue } from './InfoValue';

/** The amount of native coins sent with a call. */
export function ValueRow() {
  const transaction = useTransactionMetadataRequest();
  if (!transaction?.txParams.value) return null;
  return (
    <InfoRow label={strings('confirm.label.amount')} testID={ConfirmationRowComponentIDs.AMOUNT}>
      <ChainValueDisplay chainId={transaction.chainId} value={transaction.txParams.value} />
    </InfoRow>
  );
}

export function ChainValueDisplay({ chainId, value }: { chainId?: Hex; value: Hex }) {
  const { toExactText, toFiatText } = useNativeCurrency(chainId);
  const wei = BigInt(value);
  return <InfoValue primary={toExactText(wei)} secondary={wei > 0n ? toFiatText(wei) : undefined} />;
}

/*
 * Draws the collapsible technical part of a transaction: its nonce, the token contract if there is
 * one, and the raw data. NonceRow shows the nonce stored in the transaction, or else the next one
 * fetched from the TransactionController. An edit opens a sheet, and saveNonce writes the choice
 * back to the controller, where a stored nonce takes precedence over the fetched one.
 */
import { Skeleton, TextButton } from '@nembra/design-system';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { useAsyncResult } from '~/hooks/useAsyncResult';
import { strings } from '~/locales/i18n';
import { selectShowHexData } from '~/selectors/settings';
import { useTokenAmount } from '../amounts/TransferProvider';
import { useConfirmationContext } from '../ConfirmationContext';
import { Name } from '../names/Name';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { NonceEditor } from '../sheets/NonceEditor';
import { ConfirmationRowComponentIDs } from '../testIds';
import { AccordionRow } from './AccordionRow';
import { DataBox } from './DataBox';
import { InfoRow, InfoRowSkeleton } from './InfoRow';

export function AdvancedDetailsSection({ startsOpen = false }) {
  const transaction = useTransactionMetadataRequest();
  const tokenAddress = useTokenAmount()?.tokenAddress;
  const showsHexData = useSelector(selectShowHexData);
  if (!transaction) return <AdvancedDetailsRowSkeleton />;
  // Missing data is treated as '0x', which means no call data. Such a transaction starts closed,
  // even if startsOpen or the hex data setting asks for it to be open.
  const { data = '0x' } = transaction.txParams;
  return (
    <AccordionRow
      startsOpen={(startsOpen || showsHexData) && data !== '0x'}
      header={strings('confirm.advanced_details')}
      testID={ConfirmationRowComponentIDs.ADVANCED_DETAILS}
    >
      <NonceRow transaction={transaction} />
      {tokenAddress ? (
        <InfoRow label={strings('confirm.label.interacting_with')}>
          <Name address={tokenAddress} isContract />
        </InfoRow>
      ) : null}
      <DataBox data={data} />
    </AccordionRow>
  );
}

function AdvancedDetailsRowSkeleton() {
  return <InfoRowSkeleton />;
}

function NonceRow({
  transaction: { id, networkClientId, txParams, nestedTransactions },
}: {
  transaction: TransactionMeta;
}) {
  const { showSheet, isAnswering } = useConfirmationContext();
  // Fetched even if the transaction already has a nonce, because the editor also receives this
  // value as its suggestion.
  const next = useAsyncResult(() => fetchNextNonce(txParams.from, networkClientId), [txParams.from, networkClientId]);
  // Number understands the 0x prefix, so '0x1f' gives 31. The string '0x0' is truthy, so a stored
  // nonce of zero is kept as well.
  const nonce = txParams.nonce ? Number(txParams.nonce) : next.value;
  const label = strings('confirm.nonce.label');
  // Compared with undefined because 0 is a valid nonce, the first of a new account. If the fetch
  // ends without a value, the row says that the nonce is automatic.
  if (nonce === undefined) {
    return (
      <InfoRow label={label}>{next.pending ? <Skeleton width={40} /> : strings('confirm.nonce.automatic')}</InfoRow>
    );
  }
  // An upgrade's authorization contains a nonce that must follow the transaction's own.
  const isFixed = isAnswering || Boolean(txParams.authorizationList ?? nestedTransactions);
  const edit = () =>
    showSheet(<NonceEditor nonce={nonce} suggestedNonce={next.value} onSave={(chosen) => saveNonce(id, chosen)} />);
  return (
    <InfoRow label={label}>
      {isFixed ? (
        String(nonce)
      ) : (
        <TextButton startIconName="Edit" onPress={edit} accessibilityLabel={strings('confirm.nonce.edit', { nonce })}>
          {String(nonce)}
        </TextButton>
      )}
    </InfoRow>
  );
}

async function fetchNextNonce(address: string, networkClientId: string): Promise<number> {
  // The lock is taken only to learn the next nonce and is released at once, so that it does not
  // block others who need it. The number is thus a suggestion and not a reservation: another
  // transaction may use it first.
  const lock = await Engine.context.TransactionController.getNonceLock(address, networkClientId);
  lock.releaseLock();
  return lock.nextNonce;
}

/** A transaction without a nonce gets the next free one when it is signed. */
function saveNonce(transactionId: string, nonce: TransactionMeta['txParams']['nonce']): void {
  const { TransactionController } = Engine.context;
  // Read again from the controller, because the transaction may have changed while the editor was
  // open.
  const current = TransactionController.state.transactions.find(({ id }) => id === transactionId);
  // A transaction that is gone or no longer waiting for approval keeps its nonce.
  if (current?.status !== TransactionStatus.unapproved) return;
  // The spreads keep the other fields as they are. An undefined nonce clears an earlier choice.
  TransactionController.updateTransaction(
    { ...current, txParams: { ...current.txParams, nonce } },
    'The user chose a nonce',
  );
}

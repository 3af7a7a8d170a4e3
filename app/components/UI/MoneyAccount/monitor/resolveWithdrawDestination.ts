import { isSameHex, renderShortAddress } from '@nembra/primitives';
import { type TransactionMeta, TransactionType } from '@nembra/transaction-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { selectAccountWallets } from '~/selectors/accountTreeController';
import { nestedTxWithType } from '~/util/money';
import { decodeTransferData, TRANSFER_FUNCTION_SIGNATURE } from '~/util/transactions';

type Payment = { recipient: string; units: bigint };

/** The kUSD that a withdrawal pays, and to whom. */
export function readWithdrawnPayment(transaction: TransactionMeta): Payment | undefined {
  const { data } = nestedTxWithType(transaction, TransactionType.tokenMethodTransfer) ?? {};
  if (!data?.toLowerCase().startsWith(TRANSFER_FUNCTION_SIGNATURE)) return undefined;
  const [recipient, units] = decodeTransferData('transfer', data) ?? [];
  return recipient && units ? { recipient, units: BigInt(units) } : undefined;
}

/** Who is paid by a withdrawal, by the name that the user knows them by. */
export function resolveWithdrawDestination(transaction: TransactionMeta): string | undefined {
  const recipient = readWithdrawnPayment(transaction)?.recipient;
  if (!recipient) return undefined;
  const state = ReduxService.store.getState();
  const account = selectInternalAccounts(state).find(({ address }) => isSameHex(address, recipient));
  if (!account) return renderShortAddress(recipient);
  const group = selectAccountWallets(state)
    .flatMap(({ groups }) => Object.values(groups))
    .find(({ accounts }) => accounts.some((id) => id === account.id));
  return (
    group?.metadata.name.trim() || account.metadata.name.trim() || strings('money.toasts.withdraw_fallback_destination')
  );
}

import { isSameHex, renderShortAddress } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { selectAccountWallets } from '~/selectors/accountTreeController';
import { readWithdrawnPayment } from '~/util/money';

/** The recipient of a withdrawal, by the name that the user knows. */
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

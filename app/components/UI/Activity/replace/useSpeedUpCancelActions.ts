import type { TransactionMeta } from '@nembra/transaction-controller';
import { useNavigation } from '@react-navigation/native';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

const createCancelSpeedupNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.CANCEL_SPEEDUP,
);

/** Opens the sheet that replaces a pending transaction: the same one from every list and from the details. */
export function useSpeedUpCancelActions() {
  const { navigate } = useNavigation<NavigationReference>();
  const open = (isCancel: boolean) => (transaction: TransactionMeta) =>
    navigate(...createCancelSpeedupNavDetails({ transactionId: transaction.id, isCancel }));
  return { onSpeedUpAction: open(false), onCancelAction: open(true) };
}

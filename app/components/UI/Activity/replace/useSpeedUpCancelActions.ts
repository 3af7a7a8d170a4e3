import type { TransactionMeta } from '@nembra/transaction-controller';
import { useNavigation } from '@react-navigation/native';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

const createCancelSpeedupNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.CANCEL_SPEEDUP,
);

/** Opens the sheet for replacing a pending transaction; used by every list and by the details. */
export function useSpeedUpCancelActions() {
  const { navigate } = useNavigation<NavigationReference>();
  const open = (isCancel: boolean) => (transaction: TransactionMeta) =>
    navigate(...createCancelSpeedupNavDetails({ transactionId: transaction.id, isCancel }));
  return { onSpeedUpAction: open(false), onCancelAction: open(true) };
}

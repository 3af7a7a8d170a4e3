import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { PerpsTransaction, PerpsTransactionType } from './types';

const { POSITION_TRANSACTION, ORDER_TRANSACTION, FUNDING_TRANSACTION } = RouteNames.PERPS;

const ROUTES: Partial<
  Record<PerpsTransactionType, typeof POSITION_TRANSACTION | typeof ORDER_TRANSACTION | typeof FUNDING_TRANSACTION>
> = { trade: POSITION_TRANSACTION, order: ORDER_TRANSACTION, funding: FUNDING_TRANSACTION };

export type PerpsTransactionParams = { transaction: PerpsTransaction };

/** Opens a transaction's details. Deposits and withdrawals have none. */
export function navigateToPerpsTransactionDetails(
  navigation: Pick<NavigationReference, 'navigate'>,
  transaction: PerpsTransaction,
): void {
  const route = ROUTES[transaction.type];
  if (route) navigation.navigate(route, { transaction });
}

import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';
import { isDappOrigin } from '~/util/origins';
import { ConfirmationLoader, type ConfirmationParams } from '../types';

const ROUTE = RouteNames.FULL_SCREEN_CONFIRMATIONS.REDESIGNED_CONFIRMATIONS;

type ConfirmationOptions = { loader?: ConfirmationLoader } & ConfirmationParams['params'];

let preparing: Promise<unknown> | undefined;

/**
 * Opens the confirmation at once, then adds the transaction with `add`. If that fails, the confirmation closes, and the
 * caller has to show the error.
 */
export async function requestConfirmation(
  add: () => Promise<unknown>,
  options: ConfirmationOptions = {},
): Promise<void> {
  // A second tap must not queue the same payment again.
  if (isRouteOpen(ROUTE)) return;
  // A payment that the user left while it was being prepared would appear on this one's screen, and be mistaken for it.
  if (preparing) {
    await preparing;
    return requestConfirmation(add, options);
  }
  const prepared = openAndAdd(add, options).finally(() => {
    preparing = undefined;
  });
  preparing = prepared.catch(() => undefined);
  return prepared;
}

async function openAndAdd(
  add: () => Promise<unknown>,
  { loader = ConfirmationLoader.Transfer, ...params }: ConfirmationOptions,
): Promise<void> {
  const { navigation } = NavigationHolder;
  const earlier = Engine.context.ApprovalController.state.pendingApprovals;
  navigation?.navigate(ROUTE, { loader, params } satisfies ConfirmationParams);
  try {
    await add();
  } catch (error) {
    if (navigation?.getCurrentRoute()?.name === ROUTE) navigation.goBack();
    throw error;
  }
  if (isRouteOpen(ROUTE)) return;
  // The user left while the transaction was being prepared, so reject it.
  for (const { id, origin } of Object.values(Engine.context.ApprovalController.state.pendingApprovals)) {
    if (!earlier[id] && !isDappOrigin(origin)) Engine.rejectPendingApproval(id);
  }
}

import { resetFiatOrders } from '~/actions/fiatOrders';
import { ReduxService } from '~/core/redux/ReduxService';
import { forgetAttempts } from './fiatOrders/refreshFiatOrders';
import { resetHeadlessOrderContexts } from './headlessOrderContexts';
import { resetOrderToasts } from './showV2OrderToast';
import { resetTerminalOrderAnalytics } from './terminalOrderAnalytics';

/** Deletes the purchases and sales with the wallet, so that the next owner does not see them. */
export function forgetRampRecords(): void {
  ReduxService.store.dispatch(resetFiatOrders());
  resetHeadlessOrderContexts();
  resetTerminalOrderAnalytics();
  resetOrderToasts();
  forgetAttempts();
}

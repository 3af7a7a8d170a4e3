import { resetFiatOrders } from '~/actions/fiatOrders';
import { ReduxService } from '~/core/redux/ReduxService';
import { forgetAttempts } from './fiatOrders/refreshFiatOrders';
import { resetHeadlessOrderContexts } from './headlessOrderContexts';
import { resetOrderToasts } from './showV2OrderToast';
import { resetTerminalOrderAnalytics } from './terminalOrderAnalytics';

/** What one wallet has bought and sold concerns nobody after it. */
export function forgetRampRecords(): void {
  ReduxService.store.dispatch(resetFiatOrders());
  resetHeadlessOrderContexts();
  resetTerminalOrderAnalytics();
  resetOrderToasts();
  forgetAttempts();
}

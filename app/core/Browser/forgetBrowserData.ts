import { forgetBrowser } from '~/actions/browser';
import { ReduxService } from '~/core/redux/ReduxService';

/** Tabs, history and favorites tell of the wallet's owner, and go with the wallet. */
export function forgetBrowserData(): void {
  ReduxService.store.dispatch(forgetBrowser());
}

import { forgetBrowser } from '~/actions/browser';
import { ReduxService } from '~/core/redux/ReduxService';

/** Tabs, history and favorites are personal data, and are deleted with the wallet. */
export function forgetBrowserData(): void {
  ReduxService.store.dispatch(forgetBrowser());
}

import type { HomepageAction } from '~/components/UI/Homepage';
import { strings } from '~/locales/i18n';
import { RAMPS_BUY_CUF_SURFACE } from '~/util/ramps';
import { trackRampsButtonClick } from './buttonClick';
import { goToBuy } from './goToBuy';

/** The buy buttons of the home screen: one in its grid, and one for an empty wallet. */
export const buyFromHome: HomepageAction = {
  open: () => buy('buy', 'Home', RAMPS_BUY_CUF_SURFACE.HOME),
  openWhenEmpty: () => buy('add_funds', 'BalanceEmptyState', RAMPS_BUY_CUF_SURFACE.EMPTY_STATE),
};

function buy(button: 'buy' | 'add_funds', location: string, surface: 'home' | 'empty_state'): void {
  void goToBuy(undefined, { surface });
  const text = strings(button === 'buy' ? 'homepage.actions.buy' : 'homepage.empty.add_funds');
  void trackRampsButtonClick({ text, location });
}

import type { LinkHandler } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPerpsEnabledFlag } from '~/selectors/featureFlagController/perps';
import { showAlert } from '~/util/alert';
import { openPerps, type PerpsTarget } from './openPerps';

const { ONBOARDING, PERPS } = RouteNames;
const SOURCE = 'deeplink';
/** "BTC", or "xyz:TSLA" on another DEX. */
const SYMBOL = /^(?:\w{1,16}:)?[\w.-]{1,24}$/;

function open(target: PerpsTarget): void {
  const state = ReduxService.store.getState();
  const { navigation } = NavigationHolder;
  if (!selectPerpsEnabledFlag(state) || !navigation) {
    showAlert({ title: strings('perps.link.title'), message: strings('perps.link.unavailable') });
    return;
  }
  // A web page or a sheet in front lies outside the navigator of these screens.
  navigation.navigate(ONBOARDING.HOME_NAV, undefined, { pop: true });
  openPerps(navigation.navigate, state, target);
}

/** `perps`: where they begin. */
export const perpsLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.perps'),
  open: async () => open({ screen: PERPS.HOME, params: { source: SOURCE } }),
};

/** `perps-markets`: all markets. */
export const perpsMarketsLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.perps'),
  open: async () => open({ screen: PERPS.MARKET_LIST, params: { source: SOURCE } }),
};

/** `perps-asset?symbol=BTC`: one market. A name that can be none opens them all. */
export const perpsAssetLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.perps'),
  async open({ params: { symbol } }) {
    const isSymbol = typeof symbol === 'string' && SYMBOL.test(symbol);
    open(
      isSymbol
        ? { screen: PERPS.MARKET_DETAILS, params: { market: { symbol }, source: SOURCE } }
        : { screen: PERPS.MARKET_LIST, params: { source: SOURCE } },
    );
  },
};

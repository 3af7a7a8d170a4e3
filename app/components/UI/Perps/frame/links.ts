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
/** A symbol such as "BTC", or "xyz:TSLA" for another DEX. */
const SYMBOL = /^(?:\w{1,16}:)?[\w.-]{1,24}$/;

function open(target: PerpsTarget): void {
  const state = ReduxService.store.getState();
  const { navigation } = NavigationHolder;
  if (!selectPerpsEnabledFlag(state) || !navigation) {
    showAlert({ title: strings('perps.link.title'), message: strings('perps.link.unavailable') });
    return;
  }
  // An open web page or sheet is outside the navigator of the perps screens, so it is closed first.
  navigation.navigate(ONBOARDING.HOME_NAV, undefined, { pop: true });
  openPerps(navigation.navigate, state, target);
}

/** The link `perps` opens the perps home. */
export const perpsLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.perps'),
  open: async () => open({ screen: PERPS.HOME, params: { source: SOURCE } }),
};

/** The link `perps-markets` opens the list of markets. */
export const perpsMarketsLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.perps'),
  open: async () => open({ screen: PERPS.MARKET_LIST, params: { source: SOURCE } }),
};

/** The link `perps-asset?symbol=BTC` opens one market, or the list of markets if the symbol is invalid. */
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

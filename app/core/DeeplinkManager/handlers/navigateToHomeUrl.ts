import { RouteNames } from '~/navigation/routes';
import { executeDeeplinkIntent } from '../executeDeeplinkIntent';
import { readQuery } from './readQuery';

const { WALLET, WALLET_VIEW } = RouteNames;

/** The home opens the choice of networks itself, once it is there. */
export function navigateToHomeUrl({ homePath }: { homePath?: string }): Promise<void> {
  const openNetworkSelector = readQuery(homePath).get('openNetworkSelector')?.toLowerCase() === 'true';
  const home = { screen: WALLET_VIEW, params: openNetworkSelector ? { openNetworkSelector } : undefined };
  return executeDeeplinkIntent({
    target: { type: 'home-tab', routeName: WALLET.HOME, params: { screen: WALLET.TAB_STACK_FLOW, params: home } },
  });
}

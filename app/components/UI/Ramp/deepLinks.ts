import { getInternalOrderCode } from '@nembra/ramps-controller';
import type { LinkHandler } from '~/core/DeeplinkManager';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { RampType } from '~/reducers/fiatOrders';
import { AppLogger } from '~/util/logger';
import { openInMain } from '~/util/navigation/openInMain';
import { getRedirectPathsAndParams, parseRampIntent, RAMPS_BUY_CUF_SURFACE, type RampIntent } from '~/util/ramps';
import { isWaitingForBrowser } from './browserVisit';
import { goToBuy, goToSell } from './goToBuy';
import { handleRedirection } from './navigation';

const createRampLink = (rampType: RampType): LinkHandler => ({
  destination: () => strings(`deep_link_modal.opens.${rampType}`),
  open({ actionPath, mayStillOpen }) {
    const [paths, params] = getRedirectPathsAndParams(actionPath);
    if (paths[0] === 'activity') return handleRedirection(paths);
    const intent = params && readIntent(params);
    return rampType === RampType.BUY
      ? goToBuy(intent, { surface: RAMPS_BUY_CUF_SURFACE.DEEP_LINK, mayStillOpen })
      : goToSell(intent, { mayStillOpen });
  },
});

/**
 * Opens a purchase or a sale with its values filled in: `buy?assetId=eip155:1/slip44:60&amount=50`, or
 * `buy?chainId=137&address=0x…`. The user decides whether to continue.
 */
export const buyLink = createRampLink(RampType.BUY);
export const sellLink = createRampLink(RampType.SELL);

/**
 * The return link from a provider's page in the phone's browser, or a link to one of the user's orders. It cannot
 * create an order.
 */
export const rampReturnLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.order'),
  asksAgain: true,
  open({ actionPath }) {
    // The screen that opened the browser handles the return itself.
    if (!isWaitingForBrowser()) handleRampReturnUrl({ rampReturnPath: actionPath });
  },
};

export function handleRampReturnUrl({ rampReturnPath }: { rampReturnPath: string }): void {
  try {
    const code = new URL(rampReturnPath, 'https://return.invalid').searchParams.get('orderId') ?? '';
    const { orders } = EngineHolder.context.RampsController.state;
    const order = code ? orders.find((one) => getInternalOrderCode(one) === getInternalOrderCode(code)) : undefined;
    const { navigation } = NavigationHolder;
    if (!order || !navigation) return;
    const params = { orderId: order.providerOrderId, showCloseButton: true };
    openInMain(navigation, { screen: RouteNames.RAMP.RAMPS_ORDER_DETAILS, params });
  } catch (error) {
    AppLogger.error(error, { message: 'Error in handleRampReturnUrl' });
  }
}

function readIntent(params: Record<string, string>): RampIntent | undefined {
  try {
    const { address, chainId, assetId, amount, currency } = params;
    return parseRampIntent({ address, chainId, assetId, amount, currency });
  } catch {
    return undefined;
  }
}

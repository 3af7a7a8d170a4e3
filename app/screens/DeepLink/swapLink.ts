import type { BridgeToken } from '@nembra/bridge-controller';
import { fromTokenMinimalUnit, isNativeAddress, ZERO_ADDRESS } from '@nembra/primitives';
import { openSwaps } from '~/components/UI/Bridge';
import { executeDeeplinkIntent, type LinkHandler } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { showAlert } from '~/util/alert';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import { findLinkedAsset } from './assetLink';
import type { LinkedAsset } from './readAsset';

/**
 * Opens a swap with its values filled in:
 * `swap?from=eip155:1/slip44:60&to=eip155:1/erc20:0x…&amount=500000000000000000`, with the amount in the source token's
 * smallest unit. The user sees the quote before sending it.
 */
export const swapLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.swap'),
  async open({ params: { from, to, amount }, mayStillOpen }) {
    const read = async (assetId: unknown) => (assetId ? findLinkedAsset(assetId) : undefined);
    const [source, dest] = await Promise.all([read(from), read(to)]);
    if (!mayStillOpen()) return;
    if ((from && !source) || (to && !dest)) {
      return showAlert({ title: strings('deeplink.swap.title'), message: strings('deeplink.swap.unknown') });
    }
    const hasAmount = source && /^[1-9]\d{0,77}$/.test(String(amount));
    openLinkedSwap({
      sourceToken: source ? toBridgeToken(source) : undefined,
      destToken: dest ? toBridgeToken(dest) : undefined,
      sourceAmount: hasAmount ? fromTokenMinimalUnit(BigInt(String(amount)), source.decimals) : undefined,
    });
  },
};

/** Opens the swap screen for a link, over any open screen. */
export function openLinkedSwap(trade: { sourceToken?: BridgeToken; destToken?: BridgeToken; sourceAmount?: string }) {
  openSwaps(
    (routeName, routeParams, options) => {
      if (routeName !== RouteNames.BRIDGE.ROOT) {
        return NavigationHolder.navigation?.navigate(routeName, routeParams, options);
      }
      const params = routeParams as object;
      void executeDeeplinkIntent({ target: { type: 'main-stack', routeName, params, pop: options?.pop } });
    },
    ReduxService.store.getState(),
    { location: SwapBridgeNavigationLocation.MainView, sourcePage: 'deeplink', ...trade },
  );
}

function toBridgeToken({ address, chainId, decimals, symbol, name, image, isNative }: LinkedAsset): BridgeToken {
  const isCoin = isNative || isNativeAddress(address);
  return { address: isCoin ? ZERO_ADDRESS : address, chainId, decimals, symbol: symbol ?? name ?? '', name, image };
}

import { formatAddressToAssetId } from '@nembra/primitives';
import type { TokenMenuItem, TokenPage } from '~/components/UI/TokenDetails';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { TokenRecord } from '~/util/assets';
import { RAMPS_BUY_CUF_SURFACE } from '~/util/ramps';
import { trackRampsButtonClick } from './buttonClick';
import { goToBuy } from './goToBuy';
import { getTokenBuyabilityKey, useTokensBuyability } from './hooks/useTokensBuyability';

const { MODAL } = RouteNames;

export function resolveBuyAssetId({ assetId, address, chainId }: BuyableToken): string | undefined {
  return assetId ?? formatAddressToAssetId(address, chainId) ?? undefined;
}

type BuyableToken = Pick<TokenRecord, 'address' | 'chainId'> & { assetId?: string };

export function useHandleOnBuy({ token }: { token: BuyableToken }): () => void {
  return () => {
    const assetId = resolveBuyAssetId(token);
    void goToBuy(assetId ? { assetId } : undefined, { surface: RAMPS_BUY_CUF_SURFACE.TOKEN_BUY });
    const text = strings('asset_overview.cash_buy', { symbol: '' }).trim();
    void trackRampsButtonClick({ text, location: 'TokenDetails', chainId: token.chainId });
  };
}

/** A menu item of a token's page that opens buying and selling for cash. Undefined if no provider trades the token. */
export function useCashBuyItem({ token, guardTokenAction }: TokenPage): TokenMenuItem | undefined {
  const { buyabilityByTokenKey } = useTokensBuyability([token]);
  const buy = useHandleOnBuy({ token });
  if (!buyabilityByTokenKey[getTokenBuyabilityKey(token)]) return undefined;
  return {
    label: strings('asset_overview.cash_buy', { symbol: token.symbol ?? '' }),
    iconName: 'AttachMoney',
    testID: 'wallet-buy-action',
    onPress: () => {
      const params = { onBuy: () => guardTokenAction(buy, 'cash_buy'), asset: token };
      NavigationHolder.navigation?.navigate(MODAL.ROOT_MODAL_FLOW, { screen: MODAL.FUND_ACTION_MENU, params });
    },
  };
}

import { getProviderToken } from '~/core/ProviderTokenVault';
import { trackEvent } from '~/core/Ramps';
import { ReduxService } from '~/core/redux/ReduxService';
import { getOrders } from '~/selectors/fiatOrders';
import { selectChainId } from '~/selectors/networkController';
import { selectProviders, selectRampsOrders, selectUserRegion } from '~/selectors/rampsController';
import type { RootState } from '~/store/types';
import { getDecimalChainId } from '~/util/networks';
import { mergeDisplayOrders } from '~/util/ramps';

/** Analytics data for a press on a button that starts a purchase. */
export const getRampsButtonClickData = (state: RootState) => ({
  region: selectUserRegion(state)?.regionCode,
  preferred_provider: selectProviders(state).selected?.id,
  order_count: mergeDisplayOrders(getOrders(state), selectRampsOrders(state)).length,
});

type ButtonClick = { text: string; location: string; chainId?: string };

export async function trackRampsButtonClick({ text, location, chainId }: ButtonClick): Promise<void> {
  const state = ReduxService.store.getState();
  trackEvent('RAMPS_BUTTON_CLICKED', {
    button_text: text,
    location,
    chain_id_destination: getDecimalChainId(chainId ?? selectChainId(state)),
    ramp_type: 'UNIFIED_BUY_2',
    ...getRampsButtonClickData(state),
    is_authenticated: (await getProviderToken()).success,
  });
}

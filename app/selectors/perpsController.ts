import {
  DEFAULT_PERPS_MODE,
  getPerpsNetwork,
  type PerpsControllerState,
  type PerpsMode,
  type PerpsNetwork,
} from '@nembra/perps-controller';
import type { RootState } from '~/store/types';
import { selectSelectedAccountGroupEvmInternalAccount } from './accountTreeController';
import { createDeepEqualSelector } from './createDeepEqualSelector';

const NO_REQUESTS: PerpsControllerState['withdrawalRequests'] = [];

/** Undefined until the controller's first state. */
export const selectPerpsControllerState = (state: RootState) => state.engine.backgroundState.PerpsController;

export const selectPerpsMode = (state: RootState): PerpsMode =>
  selectPerpsControllerState(state)?.mode ?? DEFAULT_PERPS_MODE;

export const selectPerpsNetwork = (state: RootState): PerpsNetwork =>
  getPerpsNetwork({ isTestnet: selectPerpsControllerState(state)?.isTestnet ?? false });

/** The token that the user chose to pay for orders with. Undefined for the perps balance. */
export const selectPerpsPayWithToken = (state: RootState) =>
  selectPerpsControllerState(state)?.selectedPaymentToken ?? undefined;

export const selectPerpsSelectedAccountAddress = (state: RootState): string | undefined =>
  selectSelectedAccountGroupEvmInternalAccount(state)?.address.toLowerCase();

export const selectAllWithdrawalRequests = (state: RootState): PerpsControllerState['withdrawalRequests'] =>
  selectPerpsControllerState(state)?.withdrawalRequests ?? NO_REQUESTS;

export const selectWithdrawalRequestsBySelectedAccount = createDeepEqualSelector(
  [selectAllWithdrawalRequests, selectPerpsSelectedAccountAddress],
  (requests, address) => {
    const own = requests.filter(({ accountAddress }) => accountAddress && accountAddress.toLowerCase() === address);
    return own.length > 0 ? own : NO_REQUESTS;
  },
);

/** Whether a coin has a perps market, according to the market lists that were loaded since the start. */
export const selectHasPerpsMarket = (state: RootState, symbol: string | undefined): boolean =>
  Object.values(selectPerpsControllerState(state)?.cachedMarketDataByProvider ?? {}).some(({ data }) =>
    data.some((market) => !market.isHip3 && market.symbol === symbol),
  );

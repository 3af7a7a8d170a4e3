import type { BridgeQuote } from '@nembra/bridge-controller';
import { useStore } from 'react-redux';
import type { ActiveABTestAssignment } from '~/core/ABTests';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectBridgeFeatureFlags } from '~/selectors/bridge';
import type { RootState } from '~/store/types';
import {
  findTradeStop,
  getPriceImpactThresholds,
  PriceImpactModalType,
  TokenWarningModalMode,
  TradeStop,
} from '~/util/swaps';
import { useAwaitListing } from './destTokenListing';
import { selectDestTokenSecurity } from './destTokenSecurity';
import { useAwaitVerdict } from './useDestTokenVerdict';

export type TradeStopParams = {
  location?: string;
  transactionActiveAbTests?: readonly ActiveABTestAssignment[];
};

const { MODALS } = RouteNames.BRIDGE;

export const STOP_SHEETS = {
  [TradeStop.TokenWarning]: {
    screen: MODALS.TOKEN_WARNING_MODAL,
    params: { mode: TokenWarningModalMode.Execution },
  },
  [TradeStop.MissingPrice]: { screen: MODALS.MISSING_PRICE_MODAL, params: {} },
  [TradeStop.PriceImpact]: { screen: MODALS.PRICE_IMPACT_MODAL, params: { type: PriceImpactModalType.Execution } },
} as const;

export function openTradeStop(
  navigate: NavigationReference['navigate'],
  stop: TradeStop,
  asked: TradeStopParams,
): void {
  const { screen, params } = STOP_SHEETS[stop];
  navigate(MODALS.ROOT, { screen, params: { ...params, ...asked } });
}

/** Finds the next warning to show before the trade is sent. `answered` is the one that the user has just accepted. */
export function useTradeStop() {
  const store = useStore<RootState>();
  const awaitVerdict = useAwaitVerdict();
  const awaitListing = useAwaitListing();
  return async (quote: BridgeQuote | undefined, answered?: TradeStop): Promise<TradeStop | undefined> => {
    // The token's warning comes first, so after any answer it has already been shown.
    const [{ isUnknown }, { isUnlisted }] = answered
      ? [{ isUnknown: false }, { isUnlisted: false }]
      : await Promise.all([awaitVerdict(), awaitListing()]);
    const state = store.getState();
    const thresholds = getPriceImpactThresholds(selectBridgeFeatureFlags(state));
    const { type } = selectDestTokenSecurity(state);
    if (isUnknown || isUnlisted) return TradeStop.TokenWarning;
    return findTradeStop({ quote, destToken: { securityData: { type } }, thresholds }, answered);
  };
}

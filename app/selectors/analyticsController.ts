import { type AnalyticsControllerState, analyticsControllerSelectors } from '@nembra/analytics-controller';
import type { RootState } from '~/store/types';

export const selectAnalyticsId = fromController(analyticsControllerSelectors.selectAnalyticsId);
export const selectAnalyticsEnabled = fromController(analyticsControllerSelectors.selectEnabled);
export const selectAnalyticsOptedIn = fromController(analyticsControllerSelectors.selectOptedIn);

/** Returns undefined before the Engine has started. */
function fromController<Value>(select: (state: AnalyticsControllerState) => Value) {
  return ({ engine }: RootState): Value | undefined => {
    const state = engine.backgroundState.AnalyticsController;
    return state && select(state);
  };
}

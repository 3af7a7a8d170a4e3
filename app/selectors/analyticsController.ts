import { type AnalyticsControllerState, analyticsControllerSelectors } from '@nembra/analytics-controller';
import type { RootState } from '~/store/types';

export const selectAnalyticsId = fromController(analyticsControllerSelectors.selectAnalyticsId);
/** Events are sent. */
export const selectAnalyticsEnabled = fromController(analyticsControllerSelectors.selectEnabled);
/** The user has agreed. */
export const selectAnalyticsOptedIn = fromController(analyticsControllerSelectors.selectOptedIn);

/** Nothing before the Engine has started. */
function fromController<Value>(select: (state: AnalyticsControllerState) => Value) {
  return ({ engine }: RootState): Value | undefined => {
    const state = engine.backgroundState.AnalyticsController;
    return state && select(state);
  };
}

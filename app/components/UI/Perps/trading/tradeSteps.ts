import { withTimeLimit } from '@nembra/controller-host';
import {
  PERPS_ERROR_CODES,
  PERPS_EVENT_PROPERTY,
  PERPS_EVENT_VALUE,
  type PerpsController,
  perpsError,
} from '@nembra/perps-controller';
import { SECOND } from '~/constants/time';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import {
  acceptPerpsCufRequest,
  endPerpsCufRequestAfter,
  endPerpsCufTrace,
  getPerpsController,
  getStreamManagerInstance,
  PERPS_CUF_END_REASON,
  PERPS_CUF_STREAM_TIMEOUT_MS,
  startPerpsCufTrace,
} from '~/core/Perps';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { eventTracker } from '~/util/analytics';
import type { TraceName } from '~/util/trace';

const { MODALS } = RouteNames.PERPS;

/** The controller's result of an action. */
export type Outcome = { success: boolean; error?: string };
/** Nothing was sent, and the user was told the reason. */
export type Stopped = { success: false; error?: undefined };
export const STOPPED: Stopped = Object.freeze({ success: false });

/** Prevents blocked accounts from acting, like `useComplianceGate`. */
export type Gate = <Result>(action: () => Promise<Result>) => Promise<Result | undefined>;

/** Explains that trading is not available in the user's region, and reports that to analytics. */
export function showRegionNotice(source: string): void {
  eventTracker.track(KestlyticsEvents.PERPS_SCREEN_VIEWED, {
    [PERPS_EVENT_PROPERTY.SCREEN_TYPE]: PERPS_EVENT_VALUE.SCREEN_TYPE.GEO_BLOCK_NOTIF,
    [PERPS_EVENT_PROPERTY.SOURCE]: source,
  });
  NavigationHolder.navigation?.navigate(MODALS.ROOT, { screen: MODALS.TOOLTIP, params: { contentKey: 'geo_block' } });
}

const REGION_PATIENCE_MS = 10 * SECOND;

/** Soon after the start the region may not be known yet. Trading is only refused after a negative answer. */
export async function mayTradeHere(): Promise<boolean> {
  const controller = getPerpsController();
  if (!controller) return false;
  if (!controller.isMonitoringEligibility) controller.startEligibilityMonitoring();
  if (controller.state.isEligible) return true;
  // A refused user may have moved to another region. If the location service is down, the refusal stays.
  if (controller.isRegionRefused && !(await canBeLocated())) return false;
  const refreshed = controller.refreshEligibility().then(() => controller.state.isEligible);
  return withTimeLimit(refreshed, REGION_PATIENCE_MS, () => true);
}

/** The following refresh uses the same location, which is cached for a while. */
function canBeLocated(): Promise<boolean> {
  const asking = EngineHolder.context.GeolocationController.getGeolocation();
  const answered = asking.then(
    () => true,
    () => false,
  );
  return withTimeLimit(answered, REGION_PATIENCE_MS, () => false);
}

/** Identifies the selected account, exchange and network. */
export const readTrader = (): string => getStreamManagerInstance().getAccountScope() ?? '';

const running = new Map<string, Promise<unknown>>();

/** Repeated calls while an action is running share its result. */
export function once<Result>(name: string, what: unknown, act: () => Promise<Result>): Promise<Result> {
  const key = JSON.stringify([readTrader(), name, what]);
  const known = running.get(key) as Promise<Result> | undefined;
  if (known) return known;
  const action = act().finally(() => running.delete(key));
  running.set(key, action);
  return action;
}

/** Runs a confirmed action, but only for the account that the user saw. */
export async function actAs<Result extends Outcome>(
  {
    gate,
    trader,
    regionSource,
  }: {
    gate: Gate;
    trader: string;
    /** Absent if the action is allowed in every region. */
    regionSource?: string;
  },
  act: (controller: PerpsController) => Promise<Result>,
): Promise<Result | Outcome> {
  try {
    const result = await gate(async () => {
      if (regionSource !== undefined && !(await mayTradeHere())) {
        showRegionNotice(regionSource);
        return STOPPED;
      }
      const controller = getPerpsController();
      if (!controller) throw perpsError(PERPS_ERROR_CODES.CLIENT_NOT_INITIALIZED);
      // The compliance check may have taken seconds.
      if (readTrader() !== trader) throw perpsError(PERPS_ERROR_CODES.ACCOUNT_CHANGED);
      return act(controller);
    });
    return result ?? STOPPED;
  } catch (error) {
    return { success: false, error: error instanceof Error ? error.message : PERPS_ERROR_CODES.UNKNOWN_ERROR };
  }
}

/** Measures an action until its effect appears in the live data, or until its answer if there is no `watch`. */
export async function withTrace<Result extends Outcome>(
  name: TraceName,
  watch: ((id: string) => void) | undefined,
  act: () => Promise<Result>,
): Promise<Result> {
  const id = startPerpsCufTrace({ name });
  const fail = (reason: string) => endPerpsCufTrace({ id, data: { success: false, reason } });
  let hasReturned = false;
  watch?.(id);
  endPerpsCufRequestAfter(id, () => hasReturned, PERPS_CUF_STREAM_TIMEOUT_MS);
  try {
    const result = await act();
    hasReturned = true;
    if (!result.success) fail(PERPS_CUF_END_REASON.REQUEST_FAILED);
    else if (watch) acceptPerpsCufRequest(id);
    else endPerpsCufTrace({ id, data: { success: true } });
    return result;
  } catch (error) {
    fail(PERPS_CUF_END_REASON.EXCEPTION);
    throw error;
  }
}

import {
  HardwareWalletsSwapsEventType,
  type HardwareWalletsSwapsStep,
  HardwareWalletsSwapsStepStatus,
  isOpenStep,
  reconcileStuckProgress,
} from '@nembra/bridge-controller';
import { isUserRejection } from '@nembra/primitives';
import { resetHardwareWalletsSwaps, updateHardwareWalletsSwaps } from '~/actions/bridge';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { BatchSignTracker } from '~/core/Swaps';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectHardwareWalletsSwaps } from '~/selectors/bridge';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';

const { BRIDGE, MODAL, SHEET } = RouteNames;
const ROUTES: readonly unknown[] = [BRIDGE.HARDWARE_STEPS, SHEET.HARDWARE_STEPS];
const { Rejected } = HardwareWalletsSwapsStepStatus;

type DeviceSubmission<Result> = {
  /** The account whose device signs. */
  fromAddress: string;
  steps: readonly Omit<HardwareWalletsSwapsStep, 'status'>[];
  /** Id of the payment that the user has just confirmed, if the steps belong to one. */
  sendId?: string;
  /** Set when the steps start from a sheet or a confirmation, and open above it. */
  isOverlay?: boolean;
  submit(): Promise<Result>;
  /** Signs the same steps again. Without it, a retry returns to the screen below. */
  retry?(): unknown;
};

let tracker: BatchSignTracker | undefined;
let retryLast: (() => unknown) | undefined;

/** Stops further requests to the device. Steps already signed may have been sent. */
export function cancelHardwareSteps(): void {
  if (EngineHolder.isRunning) tracker?.cancelCurrentBatch();
}

/** Submits transactions that a device must sign one after the other, and shows the progress. */
export async function submitOnDevice<Result>({
  fromAddress,
  steps,
  sendId,
  isOverlay,
  submit,
  retry,
}: DeviceSubmission<Result>): Promise<Result> {
  const { store } = ReduxService;
  retryLast = retry;
  const payload = { totalSteps: steps.length, steps };
  store.dispatch(updateHardwareWalletsSwaps({ type: HardwareWalletsSwapsEventType.Start, payload }));
  const own = new BatchSignTracker({
    fromAddress,
    sendId,
    onEvent: (event) => store.dispatch(updateHardwareWalletsSwaps(event)),
  });
  const readSteps = () => selectHardwareWalletsSwaps(store.getState()).steps;
  tracker = own;
  const { navigation } = NavigationHolder;
  if (!isOverlay) navigation?.navigate(BRIDGE.ROOT, { screen: BRIDGE.HARDWARE_STEPS }, { pop: true });
  else if (!isRouteOpen(SHEET.HARDWARE_STEPS)) {
    navigation?.navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.HARDWARE_STEPS });
  }
  try {
    const result = await submit();
    // Orders are signed as messages, so no transaction event completes their step.
    const stuck = reconcileStuckProgress(readSteps());
    if (stuck.action === 'dispatch') store.dispatch(updateHardwareWalletsSwaps(stuck.event));
    return result;
  } catch (error) {
    const unfinished = readSteps();
    const open = unfinished.find(isOpenStep);
    // A message was rejected, or the request was cancelled before it reached the device.
    if (isUserRejection(error) && open && unfinished.every(({ status }) => status !== Rejected)) {
      const payload = { stepKind: open.kind, stepIndex: unfinished.indexOf(open) };
      store.dispatch(updateHardwareWalletsSwaps({ type: HardwareWalletsSwapsEventType.Rejected, payload }));
    }
    store.dispatch(updateHardwareWalletsSwaps({ type: HardwareWalletsSwapsEventType.TransactionFailed }));
    throw error;
  } finally {
    own.stop();
    if (tracker === own) tracker = undefined;
  }
}

/** Starts the signing again, or returns to the screen where the steps were started. */
export function retryHardwareSteps(): void {
  const retry = retryLast;
  // A second press must not start a second payment.
  retryLast = undefined;
  if (retry) void retry();
  else if (selectHardwareWalletsSwaps(ReduxService.store.getState()).hasFailed) closeHardwareSteps();
}

export const areHardwareStepsShown = () => ROUTES.includes(NavigationHolder.navigation?.getCurrentRoute()?.name);

/** Closes the steps and returns to the screen below. */
export function closeHardwareSteps(): void {
  if (!isRouteOpen(BRIDGE.HARDWARE_STEPS, SHEET.HARDWARE_STEPS)) return;
  if (areHardwareStepsShown()) NavigationHolder.navigation?.goBack();
  ReduxService.store.dispatch(resetHardwareWalletsSwaps());
}

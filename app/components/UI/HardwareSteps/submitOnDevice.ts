import { isUserRejection } from '@nembra/primitives';
import { resetHardwareWalletsSwaps, updateHardwareWalletsSwaps } from '~/actions/bridge';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { BatchSignTracker } from '~/core/Swaps';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectHardwareWalletsSwaps } from '~/selectors/bridge';
import { isRouteOpen } from '~/util/navigation/isRouteOpen';
import {
  HardwareWalletsSwapsEventType,
  HardwareWalletsSwapsStepStatus,
  isOpenStep,
  listTradeSteps,
  reconcileStuckProgress,
  type TradeToSign,
} from '~/util/swaps';

const { BRIDGE } = RouteNames;
const { Rejected } = HardwareWalletsSwapsStepStatus;

type DeviceSubmission<Result> = {
  /** The account whose device signs. */
  fromAddress: string;
  quotes: readonly TradeToSign[];
  submit(): Promise<Result>;
};

let tracker: BatchSignTracker | undefined;

/** Has the device asked for nothing further. What is signed has left. */
export function cancelHardwareSteps(): void {
  if (EngineHolder.isRunning) tracker?.cancelCurrentBatch();
}

/** Submits trades whose steps a device has to sign one after the other, and shows how far it has come. */
export async function submitOnDevice<Result>({
  fromAddress,
  quotes,
  submit,
}: DeviceSubmission<Result>): Promise<Result> {
  const { store } = ReduxService;
  const steps = listTradeSteps(quotes);
  const payload = { totalSteps: steps.length, steps };
  store.dispatch(updateHardwareWalletsSwaps({ type: HardwareWalletsSwapsEventType.Start, payload }));
  const own = new BatchSignTracker({
    fromAddress,
    onEvent: (event) => store.dispatch(updateHardwareWalletsSwaps(event)),
  });
  const readSteps = () => selectHardwareWalletsSwaps(store.getState()).steps;
  tracker = own;
  NavigationHolder.navigation?.navigate(BRIDGE.ROOT, { screen: BRIDGE.HARDWARE_STEPS }, { pop: true });
  try {
    const result = await submit();
    // An order is signed as a message, which is no transaction that could be followed.
    const stuck = reconcileStuckProgress(readSteps());
    if (stuck.action === 'dispatch') store.dispatch(updateHardwareWalletsSwaps(stuck.event));
    return result;
  } catch (error) {
    const unfinished = readSteps();
    const open = unfinished.find(isOpenStep);
    // Refused as a message, or taken back before the device was asked.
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

/** Leaves the steps for the screen below them. */
export function closeHardwareSteps(): void {
  if (!isRouteOpen(BRIDGE.HARDWARE_STEPS)) return;
  const { navigation } = NavigationHolder;
  if (navigation?.getCurrentRoute()?.name === BRIDGE.HARDWARE_STEPS) navigation.goBack();
  ReduxService.store.dispatch(resetHardwareWalletsSwaps());
}

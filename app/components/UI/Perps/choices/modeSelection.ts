import { PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';
import { isVornDistribution } from '~/util/vorn';

const { MODALS } = RouteNames.PERPS;
const { PERPS_MODE_SELECTION_COMPLETED, TRUE } = StorageKeyNames;

export const PERPS_MODE_SELECTION_SCREEN_TYPE = 'mode_selection';
export const PERPS_MODE_SELECTION_DISMISSED = 'mode_selection_dismissed';

export type PerpsModeSelectionParams = { entry?: string; source?: string };
type Navigation = Pick<NavigationReference, 'navigate'>;

/** Opens the choice between the simple and the pro view. */
export function openPerpsModeSelection(
  { navigate }: Navigation,
  { entry = 'trade', source = PERPS_EVENT_VALUE.SOURCE.TRADE_MENU_ACTION }: PerpsModeSelectionParams = {},
): void {
  navigate(MODALS.ROOT, { screen: MODALS.MODE_SELECTION, params: { entry, source } });
}

/** Opens the choice if the user has not made it yet. Returns whether it was opened. */
export async function openPerpsModeSelectionIfNeeded(
  navigation: Navigation,
  options?: PerpsModeSelectionParams,
): Promise<boolean> {
  if (await hasCompletedPerpsModeSelection()) return false;
  openPerpsModeSelection(navigation, options);
  return true;
}

export async function hasCompletedPerpsModeSelection(): Promise<boolean> {
  return isVornDistribution() || (await KeyValueStorage.getItem(PERPS_MODE_SELECTION_COMPLETED)) === TRUE;
}

export const markPerpsModeSelectionCompleted = (): Promise<void> =>
  KeyValueStorage.setItem(PERPS_MODE_SELECTION_COMPLETED, TRUE);

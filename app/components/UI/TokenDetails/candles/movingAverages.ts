import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';

export const MOVING_AVERAGES = ['MA7', 'MA20', 'MA50', 'MA100', 'MA200'] as const;

export const isMovingAverage = (indicator: string): boolean => /^MA\d+$/.test(indicator);
export const getPeriod = (movingAverage: string): number => Number(movingAverage.slice(2));

export type MAPickerParams = { selectedMAs: readonly string[]; onDone: (selectedMAs: string[]) => void };

export const createMAPickerNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.MODAL.MOVING_AVERAGE_PICKER,
);

/** The active indicators after a choice of moving averages, with each one that the choice switched on or off. */
export function chooseMovingAverages(active: readonly string[], chosen: readonly string[]) {
  const before = active.filter(isMovingAverage);
  const indicators = [...active.filter((indicator) => !isMovingAverage(indicator)), ...chosen];
  const toggled = [...new Set([...before, ...chosen])]
    .filter((name) => before.includes(name) !== chosen.includes(name))
    .map((name) => ({ name, isOn: chosen.includes(name) }));
  return { indicators, toggled };
}

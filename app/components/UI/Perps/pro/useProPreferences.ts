import { DEFAULT_PRO_LAYOUT_PREFERENCES, type PerpsProLayoutPreferences } from '@nembra/perps-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { getPerpsController } from '~/core/Perps';
import { selectPerpsControllerState } from '~/selectors/perpsController';
import type { RootState } from '~/store/types';
import type { OrderSort, PositionSort, SideFilter } from './proSorting';

const selectPreferences = (state: RootState): PerpsProLayoutPreferences =>
  selectPerpsControllerState(state)?.proLayoutPreferences ?? DEFAULT_PRO_LAYOUT_PREFERENCES;
const store = (changes: Partial<PerpsProLayoutPreferences>) => getPerpsController()?.setProLayoutPreferences(changes);

const setChartExpanded = (chartExpanded: boolean) => store({ chartExpanded });

/** Whether the chart in the pro view is expanded. */
export function usePerpsProChartExpanded() {
  const isChartExpanded = useSelector((state: RootState) => selectPreferences(state).chartExpanded);
  return useMemo(() => ({ isChartExpanded, setChartExpanded }), [isChartExpanded]);
}

const ofPositions = {
  setSideFilter: (positionsSideFilter: SideFilter) => store({ positionsSideFilter }),
  setSortConfig: ({ field, direction }: PositionSort) =>
    store({ positionsSortField: field, positionsSortDirection: direction }),
};
const ofOrders = {
  setSideFilter: (ordersSideFilter: SideFilter) => store({ ordersSideFilter }),
  setSortConfig: ({ field, direction }: OrderSort) => store({ ordersSortField: field, ordersSortDirection: direction }),
};

/** The filter and sort order of the pro view's positions. */
export function usePerpsProPositionsPreferences() {
  const sideFilter = useSelector((state: RootState) => selectPreferences(state).positionsSideFilter);
  const field = useSelector((state: RootState) => selectPreferences(state).positionsSortField);
  const direction = useSelector((state: RootState) => selectPreferences(state).positionsSortDirection);
  return useMemo(
    () => ({ sideFilter, sortConfig: { field, direction }, ...ofPositions }),
    [sideFilter, field, direction],
  );
}

export function usePerpsProOrdersPreferences() {
  const sideFilter = useSelector((state: RootState) => selectPreferences(state).ordersSideFilter);
  const field = useSelector((state: RootState) => selectPreferences(state).ordersSortField);
  const direction = useSelector((state: RootState) => selectPreferences(state).ordersSortDirection);
  return useMemo(() => ({ sideFilter, sortConfig: { field, direction }, ...ofOrders }), [sideFilter, field, direction]);
}

import { useIsAnyLayerOpen } from '@nembra/design-system';
import { type Dispatch, type SetStateAction, useEffect, useState } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { homeSheetOpened } from '~/actions/modals';
import { ComponentErrorBoundary } from '~/components/UI/ComponentErrorBoundary';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCurrentApproval } from '~/selectors/approvalController';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectCurrentRoute } from '~/selectors/navigation';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { openTable } from '~/util/tables';
import type { HomeSheet } from './tables';

/** How long the home screen must stay uncovered: a link or a request that waited for the unlock comes first. */
export const HOME_SHEET_DELAY_MS = 600;

const sheets = openTable('main', 'homeSheets');

const selectMayOpenSheet = (state: RootState) => selectIsUnlocked(state) && !state.modals.hasOpenedHomeSheet;
const selectIsHomeInFront = (state: RootState) =>
  selectCurrentRoute(state) === RouteNames.WALLET_VIEW && !selectCurrentApproval(state);

/** Opens the first due sheet once nothing covers the home screen. The others wait for a later unlock. */
export function HomeSheets() {
  return useSelector(selectMayOpenSheet) ? <Turn /> : null;
}

function Turn() {
  const dispatch = useDispatch();
  const isCovered = useIsAnyLayerOpen();
  const isFree = useSelector(selectIsHomeInFront) && !isCovered;
  const [due, setDue] = useState<Record<string, boolean>>({});
  const first = sheets.find(sheets.names().find((name) => due[name]));

  useEffect(() => {
    if (!first || !isFree) return;
    const timer = setTimeout(() => {
      const { navigation } = NavigationHolder;
      // The store is updated a moment after a change of screen, so ask the navigator.
      if (navigation?.getCurrentRoute()?.name !== RouteNames.WALLET_VIEW) return;
      dispatch(homeSheetOpened());
      try {
        first.open(navigation.navigate);
      } catch (error) {
        // Error boundaries do not catch errors in a timer: they would crash the app after every unlock.
        AppLogger.error(error, 'A sheet could not be opened over the home');
      }
    }, HOME_SHEET_DELAY_MS);
    return () => clearTimeout(timer);
  }, [first, isFree, dispatch]);

  return sheets.lines().map(([name, sheet]) => (
    <ComponentErrorBoundary key={name} componentLabel={`Home sheet ${name}`}>
      <Candidate name={name} sheet={sheet} setDue={setDue} />
    </ComponentErrorBoundary>
  ));
}

type CandidateProps = { name: string; sheet: HomeSheet; setDue: Dispatch<SetStateAction<Record<string, boolean>>> };

function Candidate({ name, sheet, setDue }: CandidateProps) {
  const isDue = sheet.useIsDue();
  useEffect(() => {
    if (!isDue) return;
    setDue((due) => ({ ...due, [name]: true }));
    return () => setDue((due) => ({ ...due, [name]: false }));
  }, [name, isDue, setDue]);
  return null;
}

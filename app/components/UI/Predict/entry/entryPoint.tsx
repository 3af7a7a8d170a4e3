import { PredictEventValues } from '@nembra/predict-controller';
import { createContext, type ReactNode, useContext } from 'react';
import { TrendingVisitTracker } from '~/util/navigation/TrendingVisitTracker';

type ValueOf<Group> = Group[keyof Group];
/** Where the user came from, as reported with their actions. */
export type PredictEntryPoint = ValueOf<typeof PredictEventValues.ENTRY_POINT>;

const EntryPointContext = createContext<PredictEntryPoint | undefined>(undefined);

/** Sets the entry point for all components below it. */
export function PredictEntryPointProvider({
  entryPoint,
  children,
}: {
  entryPoint: PredictEntryPoint | undefined;
  children: ReactNode;
}) {
  return <EntryPointContext.Provider value={entryPoint}>{children}</EntryPointContext.Provider>;
}

export const usePredictEntryPoint = () => useContext(EntryPointContext);

/** The entry point that a card reports: that of the screen has priority over the card's own. */
export function useResolvedPredictEntryPoint(fallback?: PredictEntryPoint): PredictEntryPoint {
  const given = usePredictEntryPoint() ?? fallback;
  if (given) return given;
  const { TRENDING, PREDICT_FEED } = PredictEventValues.ENTRY_POINT;
  return TrendingVisitTracker.getInstance().isFromTrending ? TRENDING : PREDICT_FEED;
}

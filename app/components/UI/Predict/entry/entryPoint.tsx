import { PredictEventValues } from '@nembra/predict-controller';
import { createContext, type ReactNode, useContext } from 'react';
import { TrendingVisitTracker } from '~/util/navigation/TrendingVisitTracker';

type ValueOf<Group> = Group[keyof Group];
/** Where the user came from, as it is reported with what they do. */
export type PredictEntryPoint = ValueOf<typeof PredictEventValues.ENTRY_POINT>;

const EntryPointContext = createContext<PredictEntryPoint | undefined>(undefined);

/** Tells everything below it where the user came from. */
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

/** What a card reports: the screen's entry point wins over the card's own. */
export function useResolvedPredictEntryPoint(fallback?: PredictEntryPoint): PredictEntryPoint {
  const given = usePredictEntryPoint() ?? fallback;
  if (given) return given;
  const { TRENDING, PREDICT_FEED } = PredictEventValues.ENTRY_POINT;
  return TrendingVisitTracker.getInstance().isFromTrending ? TRENDING : PREDICT_FEED;
}

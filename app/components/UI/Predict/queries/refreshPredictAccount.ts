import { reactQueryService } from '~/core/ReactQueryService';
import { predictActivityKeys, predictBalanceKeys, predictPositionsKeys, predictUnrealizedPnLKeys } from './keys';

const FAMILIES = [predictBalanceKeys, predictPositionsKeys, predictActivityKeys, predictUnrealizedPnLKeys];
/** The venue's data is a few blocks behind the chain. */
const LOOKS_AFTER_MS = [0, 3_000, 12_000];

let timers: ReturnType<typeof setTimeout>[] = [];

/** Reloads all queries of an account's balance, positions and activity. */
export function refreshPredictAccount(): void {
  for (const timer of timers) clearTimeout(timer);
  timers = LOOKS_AFTER_MS.map((delayMs) =>
    setTimeout(() => {
      for (const { all } of FAMILIES) void reactQueryService.queryClient.invalidateQueries({ queryKey: all() });
    }, delayMs),
  );
}

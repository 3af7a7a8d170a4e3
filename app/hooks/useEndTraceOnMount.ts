import { useEffect } from 'react';
import { endTrace, type TraceName } from '~/util/trace';

/** Ends the measurement of how long the calling screen took to show. */
export function useEndTraceOnMount(name: TraceName): void {
  useEffect(() => {
    endTrace({ name });
  }, [name]);
}

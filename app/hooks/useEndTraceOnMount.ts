import { useEffect } from 'react';
import { endTrace, type TraceName } from '~/util/trace';

/** Ends a trace when the calling screen is mounted. */
export function useEndTraceOnMount(name: TraceName): void {
  useEffect(() => {
    endTrace({ name });
  }, [name]);
}

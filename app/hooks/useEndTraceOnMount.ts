import { useEffect } from 'react';
import { endTrace, type TraceName } from '~/util/trace';

export function useEndTraceOnMount(name: TraceName): void {
  useEffect(() => {
    endTrace({ name });
  }, [name]);
}

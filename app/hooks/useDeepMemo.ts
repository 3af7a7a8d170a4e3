import { useRef } from 'react';
import { isDeepEqual } from '~/util/isDeepEqual';

/** Like `useMemo`, but compares the dependencies deeply. */
export function useDeepMemo<Value>(factory: () => Value, dependencies: unknown): Value {
  const kept = useRef<{ dependencies?: unknown; value?: Value }>({});
  if (!isDeepEqual(kept.current.dependencies, dependencies)) kept.current = { dependencies, value: factory() };
  return kept.current.value as Value;
}

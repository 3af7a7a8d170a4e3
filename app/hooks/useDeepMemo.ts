import { useRef } from 'react';
import { isDeepEqual } from '~/util/isDeepEqual';

/** A value that is worked out again only when what it depends on has other content. */
export function useDeepMemo<Value>(factory: () => Value, dependencies: unknown): Value {
  const kept = useRef<{ dependencies?: unknown; value?: Value }>({});
  if (!isDeepEqual(kept.current.dependencies, dependencies)) kept.current = { dependencies, value: factory() };
  return kept.current.value as Value;
}

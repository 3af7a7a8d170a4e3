import { useEffect, useEffectEvent, useState } from 'react';

export type AsyncResult<Value> = { pending: boolean; value?: Value; error?: Error };

const PENDING = { pending: true };

/** Runs an async function on mount and whenever a dependency changes. Only the result of the latest run is returned. */
export function useAsyncResult<Value>(
  lookUp: () => Promise<Value>,
  dependencies: readonly unknown[] = [],
): AsyncResult<Value> {
  const question = useSameList(dependencies);
  const [answer, setAnswer] = useState<{ question: readonly unknown[]; result: AsyncResult<Value> }>();
  const run = useEffectEvent(async () => lookUp());

  useEffect(() => {
    let isCurrent = true;
    const settle = (result: AsyncResult<Value>) => isCurrent && setAnswer({ question, result });
    run().then(
      (value) => settle({ pending: false, value }),
      (error: Error) => settle({ pending: false, error }),
    );
    return () => {
      isCurrent = false;
    };
  }, [question]);

  // Never return the result of an earlier run, not even for one render.
  return answer?.question === question ? answer.result : PENDING;
}

/** Like `useAsyncResult`, but throws an error to the nearest error boundary. */
export function useAsyncResultOrThrow<Value>(
  lookUp: () => Promise<Value>,
  dependencies?: readonly unknown[],
): AsyncResult<Value> {
  const result = useAsyncResult(lookUp, dependencies);
  if (result.error) throw result.error;
  return result;
}

function useSameList(list: readonly unknown[]): readonly unknown[] {
  const [kept, setKept] = useState(list);
  if (kept.length === list.length && kept.every((entry, index) => Object.is(entry, list[index]))) return kept;
  setKept(list);
  return list;
}

import { useEffect, useEffectEvent, useState } from 'react';

export type AsyncResult<Value> = { pending: boolean; value?: Value; error?: Error };

const PENDING = { pending: true };

/** Runs a look-up when the screen first shows and whenever a dependency changes. Only the latest run is ever seen. */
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

  // Not even one frame shows the answer to an earlier question.
  return answer?.question === question ? answer.result : PENDING;
}

/** The same, but a failure goes to the nearest error boundary. */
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

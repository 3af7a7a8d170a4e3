import { useEffect, useRef, useState } from 'react';

type Options = {
  /** The stored value. */
  remoteValue: boolean;
  /** Must reject if the value was not stored. */
  onPersist(value: boolean): Promise<unknown>;
  isToggleEnabled?(value: boolean): boolean;
  onToggleBlocked?(value: boolean): void;
};

/**
 * The state of a switch that reacts immediately. Its writes run one after the other. Only a failure of the latest one
 * reverts the switch.
 */
export function useOptimisticToggleValue({ remoteValue, onPersist, isToggleEnabled, onToggleBlocked }: Options) {
  const [optimisticValue, setOptimisticValue] = useState<boolean>();
  const [pendingWrites, setPendingWrites] = useState(0);
  // A second tap can come before the first has rendered.
  const latest = useRef<boolean | undefined>(undefined);
  const request = useRef(0);
  const writes = useRef<Promise<unknown>>(Promise.resolve());

  const hold = (value: boolean | undefined) => {
    latest.current = value;
    setOptimisticValue(value);
  };

  function onValueChange(next: boolean): void {
    if (next === (latest.current ?? remoteValue)) return;
    if (isToggleEnabled && !isToggleEnabled(next)) {
      onToggleBlocked?.(next);
      return;
    }
    request.current += 1;
    const number = request.current;
    hold(next);
    setPendingWrites((count) => count + 1);
    writes.current = writes.current
      .then(() => onPersist(next))
      .catch(() => {
        if (number === request.current) hold(undefined);
      })
      .finally(() => setPendingWrites((count) => Math.max(0, count - 1)));
  }

  // Keep the optimistic value until the stored one has changed, which can take a moment after the write.
  useEffect(() => {
    if (optimisticValue === undefined || pendingWrites > 0 || remoteValue !== optimisticValue) return;
    latest.current = undefined;
    setOptimisticValue(undefined);
  }, [optimisticValue, pendingWrites, remoteValue]);

  return { value: optimisticValue ?? remoteValue, onValueChange, pendingWrites };
}

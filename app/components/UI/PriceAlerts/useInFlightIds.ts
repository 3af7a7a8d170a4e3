import { useRef, useState } from 'react';

/** The ids with a request under way: known at once to the next press, and to the screen when it is drawn again. */
export function useInFlightIds() {
  const current = useRef<ReadonlySet<string>>(new Set());
  const [ids, setIds] = useState(current.current);
  const replace = (next: Set<string>) => {
    current.current = next;
    setIds(next);
  };
  return {
    ids,
    has: (id: string) => current.current.has(id),
    add: (id: string) => replace(new Set([...current.current, id])),
    remove: (id: string) => replace(new Set([...current.current].filter((other) => other !== id))),
  };
}

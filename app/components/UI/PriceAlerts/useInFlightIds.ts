import { useRef, useState } from 'react';

/** Ids of requests in progress. The ref is up to date for the next press, the state for the next render. */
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

const METHODS = ['addEventListener', 'removeEventListener', 'dispatchEvent'] as const;

/**
 * Without a `this`, these methods use the global object as their target. A Moxel could call them that way, through an
 * abort signal, and get the global object from the event.
 */
export function nameTargets(): void {
  const { prototype } = EventTarget;
  const { apply } = Reflect;
  for (const name of METHODS) {
    const own = prototype[name];
    prototype[name] = function (this: EventTarget | undefined, ...args: unknown[]) {
      if (!this) throw new TypeError('An event needs a target');
      return apply(own, this, args);
    };
  }
}

const METHODS = ['addEventListener', 'removeEventListener', 'dispatchEvent'] as const;

/**
 * These methods take the global object for a target that is not named. An abort signal leads a Moxel to them, and the
 * event would then hand it that object.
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

/**
 * Returns a method that calls the owner's method of this name. The owner is looked up with each call, so it may be
 * created later.
 */
export function passOn<Owner extends object, Name extends keyof Owner>(
  findOwner: () => Owner,
  name: Name,
): Owner[Name] {
  const call = (...args: unknown[]) => (findOwner() as Record<Name, (...args: unknown[]) => unknown>)[name](...args);
  return call as Owner[Name];
}

/**
 * Something native that answers nothing: beyond what is `known`, each property is another stub, which can be called and
 * constructed. As with Expo's modules, a name that ends in "Async" gives a promise.
 */
export function stub(known: object = {}, name = ''): object {
  function nothing() {}
  return new Proxy(Object.setPrototypeOf(nothing, known), {
    get(properties, key) {
      if (key in properties) return properties[key];
      if (key === Symbol.toPrimitive) return () => '';
      if (typeof key === 'symbol' || key === 'then' || key === '__esModule') return undefined;
      properties[key] = stub({}, key);
      return properties[key];
    },
    has: () => true,
    apply: () => (name.endsWith('Async') ? Promise.resolve() : stub()),
    construct: () => stub(),
  });
}

/** A phone's modules by name: the known ones, none for those that a release lacks, and a stub for any other. */
export function stubModules(known: Record<string, object>, absent: string[], unknown = () => ({})): object {
  const made = new Map<string, object>();
  return new Proxy(made, {
    get(_, name: string) {
      if (!made.has(name) && !absent.includes(name)) made.set(name, stub(known[name] ?? unknown()));
      return made.get(name);
    },
  });
}

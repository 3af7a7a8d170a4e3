/** The intersection of all members of a union. */
export type AllOf<Union> = (Union extends unknown ? (member: Union) => void : never) extends (all: infer All) => void
  ? All
  : never;

type Table = Record<string, unknown>;

/**
 * Merges the tables of several areas into one. A name in two tables throws, since the later one would silently
 * replace the earlier. With `sharesGroups`, records with the same name are merged too.
 */
export function gatherAreas<Area extends Table>(areas: readonly Area[], { sharesGroups = false } = {}): AllOf<Area> {
  const gather = (whole: Table, part: Table, path: string): Table => {
    for (const [name, entry] of Object.entries(part)) {
      const earlier = Object.hasOwn(whole, name) ? whole[name] : undefined;
      if (earlier === undefined) whole[name] = entry;
      else if (sharesGroups && isGroup(earlier) && isGroup(entry))
        whole[name] = gather({ ...earlier }, entry, `${path}${name}.`);
      else throw new Error(`Two areas use the name ${path}${name}`);
    }
    return whole;
  };
  return areas.reduce<Table>((whole, area) => gather(whole, area, ''), {}) as AllOf<Area>;
}

const isGroup = (entry: unknown): entry is Table => typeof entry === 'object' && entry !== null;

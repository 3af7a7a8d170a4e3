/** The tables of each hub, by the hub's name. A hub declares its own in its `tables.ts`; `app/tables` fills them. */
// biome-ignore lint/suspicious/noEmptyInterface: the hubs add to it
export interface Hubs {}

/** Marks the place of a line that the hub brings itself. */
export const OWN = 'own';

/** Lines in their order. Each is a function that gives its entry, so that the entry's code runs only when it is read. */
export type Table<Entry, Key extends string = string> = { readonly [Name in Key]?: (() => Entry) | typeof OWN };

export type HubLoaders = { readonly [Hub in keyof Hubs]: () => Hubs[Hub] };

/** What a test brings: only the lines that it is about. */
export type SomeTables = { readonly [Hub in keyof Hubs]?: () => Partial<Hubs[Hub]> };

export type OpenTable<Entry> = {
  /** Loads nothing. */
  names(): string[];
  /** Loads this one entry. */
  find(name: string | undefined): Entry | undefined;
  /** Loads all entries. */
  lines(): [name: string, entry: Entry][];
};

type EntryOf<Lines> = Lines extends object ? ReturnType<Extract<Lines[keyof Lines], () => unknown>> : never;
type AnyTable = Table<unknown>;

let gathered: Partial<Record<string, () => Partial<Record<string, AnyTable>>>> = {};
const entries = new WeakMap<() => unknown, unknown>();

/** Called before anything is drawn, and not again while it is: hubs call the hooks of their lines in a fixed order. */
export function gatherTables(tables: SomeTables): void {
  gathered = tables;
}

/**
 * How a hub reads one of its tables. Its `own` lines are always there: where the frame has marked their place, and
 * else first. A line of the frame with the same name stands in for one.
 */
export function openTable<Hub extends keyof Hubs, Name extends keyof Hubs[Hub] & string>(
  hub: Hub,
  table: Name,
  own: Partial<Record<keyof Hubs[Hub][Name], () => EntryOf<Hubs[Hub][Name]>>> = {},
): OpenTable<EntryOf<Hubs[Hub][Name]>> {
  type Entry = EntryOf<Hubs[Hub][Name]>;
  const readFrame = (): AnyTable => gathered[hub]?.()[table] ?? {};

  function names(): string[] {
    const placed = Object.keys(readFrame());
    return [...Object.keys(own).filter((name) => !placed.includes(name)), ...placed];
  }

  function find(name: string | undefined): Entry | undefined {
    const placed = lineOf(readFrame(), name);
    const load = typeof placed === 'function' ? placed : lineOf(own as AnyTable, name);
    if (typeof load !== 'function') {
      if (placed === OWN) throw new Error(`The table ${hub}.${table} has no line "${name}" of its own`);
      return undefined;
    }
    // A component that was made anew for each drawing would lose its state.
    if (!entries.has(load)) entries.set(load, load());
    return entries.get(load) as Entry;
  }

  return { names, find, lines: () => names().map((name) => [name, find(name) as Entry]) };
}

function lineOf(table: AnyTable, name: string | undefined) {
  return name !== undefined && Object.hasOwn(table, name) ? table[name] : undefined;
}

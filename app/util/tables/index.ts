/**
 * The tables of each host screen, by the host's name. A host declares its tables in its `tables.ts`; `app/tables` fills
 * them.
 */
// biome-ignore lint/suspicious/noEmptyInterface: the host screens add members to it.
export interface Hubs {}

/** Marks the position of an entry that the host screen supplies itself. */
export const OWN = 'own';

/** Table entries in order. Each is a function, so that the entry's code is loaded only when it is read. */
export type Table<Entry, Key extends string = string> = { readonly [Name in Key]?: (() => Entry) | typeof OWN };

export type HubLoaders = { readonly [Hub in keyof Hubs]: () => Hubs[Hub] };

/** The tables of a test, which needs only the entries that it is about. */
export type SomeTables = { readonly [Hub in keyof Hubs]?: () => Partial<Hubs[Hub]> };

export type OpenTable<Entry> = {
  /** Loads no entry. */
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

/**
 * Call this before the first render and not again: host screens call the hooks of their entries, whose order must not
 * change.
 */
export function gatherTables(tables: SomeTables): void {
  gathered = tables;
}

/**
 * Opens one of a host screen's tables. The host's `own` entries are always included: at the position that `app/tables`
 * marks with `OWN`, else first. An entry in `app/tables` with the same name replaces one of the host's.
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
    // Keep loaded entries: a component that is created anew for each render would lose its state.
    if (!entries.has(load)) entries.set(load, load());
    return entries.get(load) as Entry;
  }

  return { names, find, lines: () => names().map((name) => [name, find(name) as Entry]) };
}

function lineOf(table: AnyTable, name: string | undefined) {
  return name !== undefined && Object.hasOwn(table, name) ? table[name] : undefined;
}

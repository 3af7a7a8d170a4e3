import type { ActivityItem, ActivityKind, ActivityRaw, ActivitySources } from '@nembra/activity-formatting';
import type { ComponentType } from 'react';
import type { Table } from '~/util/tables';

declare module '~/util/tables' {
  interface Hubs {
    activity: ActivityTables;
  }
}

export type ActivityTables = {
  /** Hooks, given the selected EVM address. Of two that tell of one hash, the earlier one counts. */
  sources: Table<(address: string | undefined) => ActivitySource>;
  /** The same for what is about no token that the wallet holds: the pages of tokens ask none of them. */
  placesElsewhere: Table<(address: string | undefined) => ActivitySource>;
  /** A line for each kind, or kind of record, whose row differs; it can hand its own `content` to `ActivityListItemRow`. */
  rows: Table<ComponentType<ActivityRowProps>, ActivityKind | ActivityRaw['type'] | 'default'>;
  /** A line for each kind that has more to tell than its amount: the whole screen. */
  details: Table<ComponentType<{ item: ActivityItem }>, ActivityKind | 'default'>;
  /** Hooks that give what begins such a payment anew, with a confirmation of its own. */
  retries: Table<() => () => Promise<unknown>, ActivityKind>;
};

export type ActivitySource = {
  /**
   * The newest first; the same list and the same items until they change. An item stands in the place of what the
   * wallet and the accounts service tell of its hash. One without a hash needs an `id` for its details to open.
   */
  items?: readonly ActivityItem[];
  /** Instead of items, for the two sources whose records are set against each other as they are read. */
  records?: Partial<Pick<ActivitySources, 'local' | 'api'>>;
  /** Nothing has been heard from it yet. */
  isLoading?: boolean;
  /** Why the list may lack something. */
  gap?: ActivityGap;
  /** Only while it has older ones than those it has given. */
  older?: {
    isLoading: boolean;
    hasFailed: boolean;
    load(): void;
    /**
     * One like them, where they are all of a kind: a list that would leave it out does not ask for them, and nothing else
     * waits for them.
     */
    example?: ActivityItem;
  };
  refresh?(): Promise<unknown>;
};

/** `incomplete`: what others have sent is there, but not all that was done elsewhere. */
export type ActivityGap = 'switched_off' | 'unreachable' | 'incomplete';

export type ActivityRowProps = { item: ActivityItem; index: number; onPress(item: ActivityItem): void };

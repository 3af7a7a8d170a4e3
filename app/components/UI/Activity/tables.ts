import type { ActivityItem, ActivityKind, ActivityRaw, ActivitySources } from '@nembra/activity-formatting';
import type { ComponentType } from 'react';
import type { Table } from '~/util/tables';

declare module '~/util/tables' {
  interface Hubs {
    activity: ActivityTables;
  }
}

export type ActivityTables = {
  /**
   * Hooks that get the selected EVM address, and the chain if the list shows only one. If two sources have an item for
   * the same hash, the first one is used.
   */
  sources: Table<(address: string | undefined, chainId?: string) => ActivitySource>;
  /** Sources of items that concern no token of the wallet. The pages of single tokens do not use them. */
  placesElsewhere: Table<(address: string | undefined) => ActivitySource>;
  /**
   * Rows for kinds of items or records that differ from the standard row. A row can pass its `content` to
   * `ActivityListItemRow`.
   */
  rows: Table<ComponentType<ActivityRowProps>, ActivityKind | ActivityRaw['type'] | 'default'>;
  /** Details screens for kinds of items that show more than the standard one. */
  details: Table<ComponentType<{ item: ActivityItem }>, ActivityKind | 'default'>;
  /** Hooks that return a function for repeating a payment of this kind, with a new confirmation. */
  retries: Table<() => () => Promise<unknown>, ActivityKind>;
};

export type ActivitySource = {
  /**
   * Newest first; the list and its items must stay the same objects until they change. An item replaces those of the
   * wallet and the accounts service with the same hash. Without a hash, it needs an `id` for its details to open.
   */
  items?: readonly ActivityItem[];
  /** Used instead of `items` by the two sources whose records are merged when they are read. */
  records?: Partial<Pick<ActivitySources, 'local' | 'api'>>;
  /** True until the source has answered for the first time. */
  isLoading?: boolean;
  /** Why the source may be incomplete. */
  gap?: ActivityGap;
  /** Present only while the source has older items to load. */
  older?: {
    isLoading: boolean;
    hasFailed: boolean;
    load(): void;
    /** No item since this time is missing. By default, the time of the last item. */
    completeSince?: number;
    /**
     * A sample of the older items, if all are of one kind. A list whose filter excludes it does not load them, and
     * other sources do not wait for them.
     */
    example?: ActivityItem;
  };
  refresh?(): Promise<unknown>;
};

/** `incomplete`: the account's incoming payments are there, but not everything that was done elsewhere. */
export type ActivityGap = 'switched_off' | 'unreachable' | 'incomplete';

export type ActivityRowProps = { item: ActivityItem; index: number; onPress(item: ActivityItem): void };

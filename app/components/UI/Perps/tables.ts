import type { ComponentType } from 'react';
import type { Table } from '~/util/tables';

declare module '~/util/tables' {
  interface Hubs {
    perps: PerpsTables;
  }
}

export type PerpsTables = {
  /**
   * Sections on the perps home, between the user's positions and the markets. Each renders its own title, or nothing.
   */
  homeSections: Table<ComponentType>;
  /** Sections on a market's screen, below its statistics. */
  marketSections: Table<ComponentType<{ symbol: string }>>;
};

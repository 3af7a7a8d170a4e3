import type { ComponentType } from 'react';
import type { Table } from '~/util/tables';

declare module '~/util/tables' {
  interface Hubs {
    perps: PerpsTables;
  }
}

export type PerpsTables = {
  /** On the home of perps, between what the user has open and the markets. Each draws its own title, or nothing. */
  homeSections: Table<ComponentType>;
  /** On the screen of one market, below its figures. */
  marketSections: Table<ComponentType<{ symbol: string }>>;
};

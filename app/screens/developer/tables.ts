import type { ComponentType } from 'react';
import type { Table } from '~/util/tables';

declare module '~/util/tables' {
  interface Hubs {
    developer: DeveloperTables;
  }
}

export type DeveloperTables = {
  /** The sections of the developer options, from top to bottom. A release contains none. */
  options: Table<ComponentType>;
};

import type { ComponentType } from 'react';
import type { Table } from '~/util/tables';

declare module '~/util/tables' {
  interface Hubs {
    developer: DeveloperTables;
  }
}

export type DeveloperTables = {
  /** What the settings offer to developers, from top to bottom: a row or a whole section. None is in a release. */
  options: Table<ComponentType>;
};

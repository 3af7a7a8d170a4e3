import { RESET_TABLES } from '~/tables/reset';
import { gatherTables, type SomeTables } from '~/util/tables';

/**
 * Limits the host screens' tables to their own entries and the given ones, so that no other features are loaded. The
 * reset tables are always complete.
 */
export function gatherTestTables(tables?: SomeTables): void {
  gatherTables({ reset: () => RESET_TABLES, ...tables });
}

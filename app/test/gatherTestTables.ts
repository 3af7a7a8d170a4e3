import { RESET_TABLES } from '~/tables/reset';
import { gatherTables, type SomeTables } from '~/util/tables';

/** Leaves the hubs with their own lines and these, so that no other feature has to load. A reset is always whole. */
export function gatherTestTables(tables?: SomeTables): void {
  gatherTables({ reset: () => RESET_TABLES, ...tables });
}

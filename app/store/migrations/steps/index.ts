/*
 * Joins the groups of steps into one table and turns it into a list in which the index of a step
 * is its version number.
 */
import { version } from '../version';
import type { Migration } from './defineMigration';
import { from0to22 } from './from0to22';
import { from23to38 } from './from23to38';
import { from39to61 } from './from39to61';
import { from62to84 } from './from62to84';
import { from85to102 } from './from85to102';
import { from104to132 } from './from104to132';
import { from135to150 } from './from135to150';

/**
 * If two groups held the same number, the one spread later would win. Numbers above the current
 * version do not reach the list.
 */
const changes: Readonly<Record<number, Migration>> = {
  ...from0to22,
  ...from23to38,
  ...from39to61,
  ...from62to84,
  ...from85to102,
  ...from104to132,
  ...from135to150,
};

/**
 * Stands in for versions without a change, so that the list has no gaps.
 */
const keepState: Migration = async (state) => state;

/** One step for each version, the first being 0. */
export const migrations: readonly Migration[] = Array.from(
  { length: version + 1 },
  (_, step) => changes[step] ?? keepState,
);

export type { Migration } from './defineMigration';
export { isKeyOfState } from './from39to61';
export { LEGACY_ATTRIBUTION } from './from135to150';

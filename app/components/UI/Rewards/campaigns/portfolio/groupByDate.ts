import type { OndoActivity, PitchPosition } from '@nembra/rewards-controller';
import { formatRewardsDateLabel } from '../../utils/formatUtils';

export type DateHeader = { kind: 'date-header'; dateKey: string; label: string };

/** Adds a header before each run of entries of one day. The order of the entries stays. */
function groupByDate<Entry, Item>(
  entries: readonly Entry[],
  readDate: (entry: Entry) => string,
  toItem: (entry: Entry, index: number) => Item,
): (DateHeader | Item)[] {
  let lastKey: string | undefined;
  return entries.flatMap((entry, index) => {
    const dateKey = readDate(entry).slice(0, 10);
    const item = toItem(entry, index);
    if (dateKey === lastKey) return [item];
    lastKey = dateKey;
    // The label comes from the date key: in another time zone, two headers could read the same.
    const label = formatRewardsDateLabel(new Date(`${dateKey}T00:00:00Z`));
    return [{ kind: 'date-header', dateKey, label }, item];
  });
}

export const groupPositionsByDate = (positions: readonly PitchPosition[]) =>
  groupByDate(
    positions,
    ({ fillDate }) => fillDate,
    (position, index) => ({ kind: 'position' as const, position, index }),
  );

export const groupActivityByDate = (activity: readonly OndoActivity[]) =>
  groupByDate(
    activity,
    ({ timestamp }) => timestamp,
    (entry, index) => ({ kind: 'activity' as const, entry, index }),
  );

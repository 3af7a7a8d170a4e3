import { expect, it } from 'vitest';
import { EVENT_NAME, EXPERIMENT_VIEWED } from './index';

// Lists each repeated name, so ['A', 'B', 'A'] leaves ['A'] and the failure shows the clash.
it('no two events share a name', () => {
  const names = [...Object.values(EVENT_NAME), EXPERIMENT_VIEWED.category];
  expect(names.filter((name, index) => names.indexOf(name) !== index)).toEqual([]);
});

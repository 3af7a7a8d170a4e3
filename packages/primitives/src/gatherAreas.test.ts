/*
 * Checks that gathering joins groups across areas without writing to the areas themselves, and
 * that a clash throws with the full dotted name.
 */
import { expect, it } from 'vitest';
import { gatherAreas } from './gatherAreas';

it('merges a shared group from several areas, and leaves their own tables unchanged', () => {
  const send = { SHEET: { FEE: 'Fee' } };
  const all = gatherAreas([send, { SHEET: { CARD: 'Card' }, HOME: 'Home' }], { sharesGroups: true });
  expect(all).toEqual({ SHEET: { FEE: 'Fee', CARD: 'Card' }, HOME: 'Home' });
  // Without the copy of the earlier group in `gather`, CARD would be written into this very
  // object.
  expect(send).toEqual({ SHEET: { FEE: 'Fee' } });
});

// The swaps row has no common key inside, yet it clashes because groups are not shared there.
it.each<[string, Record<string, unknown>[], boolean]>([
  ['isOn', [{ isOn: false }, { isOn: false }], false],
  ['swaps', [{ swaps: { enabled: true } }, { swaps: { slippage: 1 } }], false],
  ['SHEET.FEE', [{ SHEET: { FEE: 'Fee' } }, { SHEET: { FEE: 'OtherFee' } }], true],
  ['SHEET', [{ SHEET: { FEE: 'Fee' } }, { SHEET: 'Sheet' }], true],
])('refuses %s when two areas use it', (name, areas, sharesGroups) => {
  expect(() => gatherAreas(areas, { sharesGroups })).toThrow(`Two areas use the name ${name}`);
});

import { expect, it } from 'vitest';
import { dropTrunkZero } from './dropTrunkZero';

it.each([
  { country: 'Germany', callingCode: '49', typed: '01711234567', sent: '1711234567' },
  { country: 'Hungary', callingCode: '36', typed: '06201234567', sent: '201234567' },
  { country: 'Italy', callingCode: '39', typed: '0612345678', sent: '0612345678' },
  { country: 'America', callingCode: '1', typed: '4155550100', sent: '4155550100' },
])('writes a number of $country as phones elsewhere dial it', ({ callingCode, typed, sent }) => {
  expect(dropTrunkZero(typed, callingCode)).toBe(sent);
});

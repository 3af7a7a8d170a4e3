import { expect, it } from 'vitest';
import { getPasswordStrength, getPasswordStrengthWord, passwordRequirementsMet } from './index';

it('asks for eight characters', () => {
  expect(['1234567', '12345678'].map(passwordRequirementsMet)).toEqual([false, true]);
});

it('has a word for each score, and none for one below zero', () => {
  expect([0, 2.5, 3, 3.5].map(getPasswordStrengthWord)).toEqual(['weak', 'weak', 'good', 'strong']);
  expect(() => getPasswordStrengthWord(-1)).toThrow('Unrecognized password strength');
});

it.each([
  ['', 'weak'],
  ['aaaaaaaaaaaaaaaaaaaaaaaa', 'weak'],
  ['abcdefghijklmnop12345678', 'weak'],
  ['Password1234!', 'weak'],
  ['hunterhunterhunter', 'weak'],
  ['kT7#wq2Lx', 'good'],
  ['otter plinth marzipan', 'strong'],
])('rates "%s" as %s', (password, word) => {
  expect(getPasswordStrengthWord(getPasswordStrength(password))).toBe(word);
});

import { expect, it } from 'vitest';
import { groupContacts } from './groupContacts';

const contacts = ['Carl', '7 dwarfs', 'Bob', '', 'Zoe', 'bea', 'Émile'].map((name) => ({ name }));

it.each([
  { othersLabel: 'Others', groups: ['b: Bob,bea', 'c: Carl', 'é: Émile', 'z: Zoe', 'Others: 7 dwarfs,'] },
  { othersLabel: undefined, groups: [': ', '7: 7 dwarfs', 'b: Bob,bea', 'c: Carl', 'é: Émile', 'z: Zoe'] },
])('groups by first letter, with $othersLabel for the rest', ({ othersLabel, groups }) => {
  const shown = groupContacts(contacts, othersLabel).map(
    (group) => `${group.label}: ${group.contacts.map(({ name }) => name)}`,
  );
  expect(shown).toEqual(groups);
});

export type ContactGroup<Contact> = { label: string; contacts: Contact[] };

/**
 * Groups contacts by the first letter of the name, in alphabetical order. With `othersLabel`, names that begin with
 * anything else form the last group.
 */
export function groupContacts<Contact extends { name: string }>(
  contacts: readonly Contact[],
  othersLabel?: string,
): ContactGroup<Contact>[] {
  const groups = new Map<string, Contact[]>();
  for (const contact of contacts) {
    const [first = ''] = contact.name.trim().toLowerCase();
    const label = othersLabel !== undefined && !/\p{L}/u.test(first) ? othersLabel : first;
    groups.set(label, [...(groups.get(label) ?? []), contact]);
  }
  const rank = (label: string) => Number(label === othersLabel);
  return [...groups]
    .map(([label, members]) => ({ label, contacts: members }))
    .sort((left, right) => rank(left.label) - rank(right.label) || left.label.localeCompare(right.label));
}

import type { AddressMatch } from './types';

/** Users compare about this many digits at either end, and an attacker can create such an address within minutes. */
const LEAST_EQUAL = 3;

/** The known addresses that start and end like the given one, most similar first. */
export function findLookalikes(address: string, known: Iterable<string>): AddressMatch[] {
  const digits = toDigits(address);
  const matches: AddressMatch[] = [];
  for (const other of known) {
    const otherDigits = toDigits(other);
    if (otherDigits === digits) return [];
    const atStart = countEqual([...digits], [...otherDigits]);
    const atEnd = countEqual([...digits].reverse(), [...otherDigits].reverse());
    if (atStart >= LEAST_EQUAL && atEnd >= LEAST_EQUAL) matches.push({ address: other, equalDigits: atStart + atEnd });
  }
  return matches.sort((first, second) => second.equalDigits - first.equalDigits);
}

const toDigits = (address: string) => address.toLowerCase().replace(/^0x/, '');

function countEqual(digits: string[], others: string[]): number {
  const difference = digits.findIndex((digit, index) => digit !== others[index]);
  return difference === -1 ? digits.length : difference;
}

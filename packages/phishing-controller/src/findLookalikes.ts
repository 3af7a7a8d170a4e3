import type { AddressMatch } from './types';

/** So many digits at either end are what people compare, and what a forger can have within minutes. */
const LEAST_EQUAL = 3;

/** The known addresses whose beginning and end the given one shares, the most similar first. */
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

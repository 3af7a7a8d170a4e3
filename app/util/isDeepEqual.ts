/*
 * Compares two values recursively by their own enumerable string keys.
 */
import { isObject } from '@nembra/primitives';

/** Compares plain data by content. */
export function isDeepEqual(one: unknown, other: unknown): boolean {
  // Object.is treats NaN as equal to itself, but tells 0 from -0.
  if (Object.is(one, other)) return true;
  if (!isObject(one) || !isObject(other) || Array.isArray(one) !== Array.isArray(other)) return false;
  const keys = Object.keys(one);
  return (
    keys.length === Object.keys(other).length &&
    keys.every((key) => Object.hasOwn(other, key) && isDeepEqual(one[key], other[key]))
  );
}

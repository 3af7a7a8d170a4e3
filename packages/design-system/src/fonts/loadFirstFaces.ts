import { FIRST_FACES } from './faces';
import { loadFaces } from './loadFaces';

let loading: Promise<void> | undefined;

/**
 * Loads the fonts that the first screen waits for, once. It never rejects: text in another font is better than none.
 */
export function loadFirstFaces(): Promise<void> {
  loading ??= loadFaces(FIRST_FACES).catch(() => undefined);
  return loading;
}

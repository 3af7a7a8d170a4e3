import { FIRST_FACES } from './faces';
import { loadFaces } from './loadFaces';

let loading: Promise<void> | undefined;

/** Loads, once, the faces that the first screen waits for. It never fails: words in another face are better than none. */
export function loadFirstFaces(): Promise<void> {
  loading ??= loadFaces(FIRST_FACES).catch(() => undefined);
  return loading;
}

import type { KeyValueRowField, KeyValueRowLabel } from './types';

/** Tells a text with its look from an element that stands in the label's place. */
export function isPreDefinedKeyValueRowLabel(label: KeyValueRowField['label']): label is KeyValueRowLabel {
  return typeof label === 'object' && label !== null && 'text' in label;
}

import type { KeyValueRowField, KeyValueRowLabel } from './types';

/** Whether a label is a text with its style, and not an element. */
export function isPreDefinedKeyValueRowLabel(label: KeyValueRowField['label']): label is KeyValueRowLabel {
  return typeof label === 'object' && label !== null && 'text' in label;
}

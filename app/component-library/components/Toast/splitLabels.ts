import type { ToastLabel } from './types';

/** Splits the labels at the first line break into title and description. */
export function splitLabels(labels: ToastLabel[]): { title: ToastLabel[]; description: ToastLabel[] } {
  const at = labels.findIndex(({ label }, index) => index > 0 && label === '\n');
  return at < 0
    ? { title: labels, description: [] }
    : { title: labels.slice(0, at), description: labels.slice(at + 1) };
}

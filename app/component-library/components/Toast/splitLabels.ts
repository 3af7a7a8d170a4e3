import type { ToastLabel } from './types';

/** The parts before the first line break make the title, those after it what explains it. */
export function splitLabels(labels: ToastLabel[]): { title: ToastLabel[]; description: ToastLabel[] } {
  const at = labels.findIndex(({ label }, index) => index > 0 && label === '\n');
  return at < 0
    ? { title: labels, description: [] }
    : { title: labels.slice(0, at), description: labels.slice(at + 1) };
}

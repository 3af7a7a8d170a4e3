import { dismissToast, toast } from '@nembra/design-system';

/** A wait shorter than this shows no message. */
const PATIENCE_MS = 400;

/**
 * Shows a message during a long wait. Between a sheet and the next screen the user would otherwise see nothing, and
 * press again.
 */
export async function tellWhileWaiting<T>(work: Promise<T>, title: string): Promise<T> {
  let isShown = false;
  const timer = setTimeout(() => {
    isShown = true;
    const onDismiss = () => {
      isShown = false;
    };
    toast({ title, hasNoTimeout: true, onDismiss });
  }, PATIENCE_MS);
  try {
    return await work;
  } finally {
    clearTimeout(timer);
    if (isShown) dismissToast();
  }
}

import { useEffect, useState } from 'react';
import { Toaster } from './Toaster';
import { dismissToast, registerToaster, toast } from './toast';

/** Mounts the `Toaster` with the first toast, so that the app's start does not load the animation libraries. */
export function ToasterOnFirstNeed() {
  const [isNeeded, setIsNeeded] = useState(false);
  const [waiting] = useState<(() => void)[]>([]);

  useEffect(() => {
    // The effects of the `Toaster` have run before this one, so it is registered by now.
    if (isNeeded) {
      for (const call of waiting.splice(0)) call();
      return;
    }
    return registerToaster({
      show(options) {
        waiting.push(() => toast(options));
        setIsNeeded(true);
      },
      dismiss() {
        if (waiting.length > 0) waiting.push(dismissToast);
      },
    });
  }, [isNeeded, waiting]);

  return isNeeded ? <Toaster /> : null;
}

import { useEffect, useState } from 'react';
import { Toaster } from './Toaster';
import { dismissToast, registerToaster, toast } from './toast';

/** Stands in for the `Toaster` until the first toast, so that the start does not load what moves it. */
export function ToasterOnFirstNeed() {
  const [isNeeded, setIsNeeded] = useState(false);
  const [waiting] = useState<(() => void)[]>([]);

  useEffect(() => {
    // The effects of the `Toaster` have run before this one: it is there to be reached.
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

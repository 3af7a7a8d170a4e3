import { TOAST_VISIBILITY_DURATION } from './constants';
import type { ToastOptions } from './Toast';

export type ToastHost = { show(options: ToastOptions): void; dismiss(): void };

const mounted: ToastHost[] = [];

/** Shows a toast from anywhere. Without a mounted `Toaster` there is nobody to show it, and nothing happens. */
export function toast(options: ToastOptions): void {
  mounted.at(-1)?.show(options);
}

/** Lets the toast that is shown go; nothing happens where there is none. */
export function dismissToast(): void {
  mounted.at(-1)?.dismiss();
}

/** Makes a `Toaster` the one that `toast` reaches, until the returned function is called. */
export function registerToaster(host: ToastHost): () => void {
  mounted.push(host);
  return () => {
    mounted.splice(mounted.indexOf(host), 1);
  };
}

let barCount = 0;

/**
 * Has toasts rest on the page's bar rather than below it, until the returned function is called: for a page whose figure,
 * of which they may speak, stands there, and which has no way back in its bar.
 */
export function restToastsOnBar(): () => void {
  barCount += 1;
  return () => {
    barCount -= 1;
  };
}

export const doToastsRestOnBar = () => barCount > 0;

/** Lets the shown toast go, and shows those that come meanwhile, one after the other, once the returned function is called. */
export function holdToasts(): () => void {
  dismissToast();
  const held: ToastOptions[] = [];
  const release = registerToaster({
    show: (options) => void held.push(options),
    dismiss: () => held.pop()?.onDismiss?.(),
  });
  return () => {
    release();
    let delayMs = 0;
    for (const options of held) {
      setTimeout(() => toast(options), delayMs);
      delayMs += options.durationMs ?? TOAST_VISIBILITY_DURATION;
    }
  };
}

/** Lets the shown toast go and shows no other, until the returned function is called. */
export function suppressToasts(): () => void {
  dismissToast();
  return registerToaster({ show: ({ onDismiss }) => onDismiss?.(), dismiss: () => undefined });
}

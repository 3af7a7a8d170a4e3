import { TOAST_VISIBILITY_DURATION } from './constants';
import type { ToastOptions } from './Toast';

export type ToastHost = {
  show(options: ToastOptions): void;
  /** Without `options`, it dismisses the newest toast. */
  dismiss(options?: ToastOptions): void;
};

const mounted: ToastHost[] = [];

/** Shows a toast from anywhere. Without a mounted `Toaster` nothing happens. */
export function toast(options: ToastOptions): void {
  mounted.at(-1)?.show(options);
}

export function dismissToast(): void {
  mounted.at(-1)?.dismiss();
}

/** Dismisses a toast by the options with which it was requested, also while it is held back. */
export function withdrawToast(options: ToastOptions): void {
  mounted.at(-1)?.dismiss(options);
}

/** Registers the `Toaster` that `toast` uses, until the returned function is called. */
export function registerToaster(host: ToastHost): () => void {
  mounted.push(host);
  return () => {
    mounted.splice(mounted.indexOf(host), 1);
  };
}

let barCount = 0;

/**
 * Lets toasts cover the page's bar until the returned function is called. It is for a page without a back button,
 * whose main amount is below the bar and should stay visible.
 */
export function restToastsOnBar(): () => void {
  barCount += 1;
  return () => {
    barCount -= 1;
  };
}

export const doToastsRestOnBar = () => barCount > 0;

/**
 * Dismisses the current toast and holds back new ones. They are shown one after the other once the returned function
 * is called.
 */
export function holdToasts(): () => void {
  dismissToast();
  const held: ToastOptions[] = [];
  const release = registerToaster({
    show: (options) => void held.push(options),
    dismiss: (options = held.at(-1)) => {
      if (!options || !held.includes(options)) return;
      held.splice(held.indexOf(options), 1);
      options.onDismiss?.();
    },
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

/** Dismisses the current toast and drops all others until the returned function is called. */
export function suppressToasts(): () => void {
  dismissToast();
  return registerToaster({ show: ({ onDismiss }) => onDismiss?.(), dismiss: () => undefined });
}

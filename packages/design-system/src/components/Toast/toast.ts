import type { ToastOptions } from './Toast';

type ShowToast = (options: ToastOptions) => void;

const mounted: ShowToast[] = [];

/** Shows a toast from anywhere. Without a mounted `Toaster` there is nobody to show it, and nothing happens. */
export function toast(options: ToastOptions): void {
  mounted.at(-1)?.(options);
}

/** Makes a `Toaster` the one that `toast` reaches, until the returned function is called. */
export function registerToaster(showToast: ShowToast): () => void {
  mounted.push(showToast);
  return () => {
    mounted.splice(mounted.indexOf(showToast), 1);
  };
}

export { ToastContext, ToastSelectorsIDs, toastRef } from './Toast';
export * from './types';

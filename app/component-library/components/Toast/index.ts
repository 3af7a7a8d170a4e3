export { ToastContext, ToastSelectorsIDs, toastRef } from './Toast';
export { ButtonIconVariant, type ToastLabel, type ToastOptions, type ToastRef, ToastVariants } from './types';

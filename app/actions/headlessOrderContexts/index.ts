import type { HeadlessOrderContext } from '~/reducers/headlessOrderContexts/types';

export const setHeadlessOrderContextEntry = ({ key, context }: { key: string; context: HeadlessOrderContext }) =>
  ({ type: 'SET_HEADLESS_ORDER_CONTEXT_ENTRY', key, context, now: Date.now() }) as const;
export const removeHeadlessOrderContextEntry = (key: string) =>
  ({ type: 'REMOVE_HEADLESS_ORDER_CONTEXT_ENTRY', key }) as const;
export const clearHeadlessOrderContexts = () => ({ type: 'CLEAR_HEADLESS_ORDER_CONTEXTS' }) as const;

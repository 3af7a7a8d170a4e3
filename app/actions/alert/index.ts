import type { AlertState } from '~/reducers/alert/types';

/** Shows the one short notice above all screens. `showAlert` of `~/util/alert` shows messages with buttons. */
export const showAlert = ({ isVisible, autodismiss, content, data }: AlertState) =>
  ({ type: 'SHOW_ALERT', isVisible, autodismiss, content, data }) as const;
export const dismissAlert = () => ({ type: 'HIDE_ALERT' }) as const;

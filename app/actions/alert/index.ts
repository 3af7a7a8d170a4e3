import type { AlertState } from '~/reducers/alert/types';

/** Shows the one alert above all screens. */
export const showAlert = ({ isVisible, autodismiss, content, data }: AlertState) =>
  ({ type: 'SHOW_ALERT', isVisible, autodismiss, content, data }) as const;
export const dismissAlert = () => ({ type: 'HIDE_ALERT' }) as const;

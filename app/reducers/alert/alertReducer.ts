import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { AlertState } from './types';

const initialState: AlertState = { isVisible: false, autodismiss: null, content: null, data: null };

export const alertReducer = createSliceReducer<AlertState, CreatedActions<typeof import('~/actions/alert')>>(
  initialState,
  {
    SHOW_ALERT: ({ autodismiss, content, data }) => ({ isVisible: true, autodismiss, content, data }),
    // Keep the text, so that it stays readable while the alert fades out.
    HIDE_ALERT: () => ({ isVisible: false, autodismiss: null }),
  },
);

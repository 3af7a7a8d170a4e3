import { SCAN_COMPLETED, SCAN_REQUESTED } from '~/actions/qrKeyringScanner';
import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';
import type { QrKeyringScannerState } from './types';

type Action = CreatedActions<typeof import('~/actions/qrKeyringScanner')>;

export const initialState: QrKeyringScannerState = { isScanning: false };

export const qrKeyringScannerReducer = createSliceReducer<QrKeyringScannerState, Action>(initialState, {
  [SCAN_REQUESTED]: ({ request }) => ({ isScanning: true, pendingScanRequest: request }),
  [SCAN_COMPLETED]: () => ({ isScanning: false, pendingScanRequest: undefined }),
});

export { initialState, qrKeyringScannerReducer } from './qrKeyringScannerReducer';
export type * from './types';

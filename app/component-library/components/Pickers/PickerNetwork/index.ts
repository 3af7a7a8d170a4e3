export { PICKERNETWORK_ARROW_TESTID, PickerNetwork } from './PickerNetwork';
export type * from './types';

export { PICKERNETWORK_ARROW_TESTID, PickerNetwork as default } from './PickerNetwork';
export type * from './types';

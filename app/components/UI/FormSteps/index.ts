export { ChoiceSheet } from './ChoiceSheet';
export { CODE_LENGTH, CodeEntry } from './CodeEntry';
export { StepScreen, type StepScreenProps } from './StepScreen';
export { TextField } from './TextField';

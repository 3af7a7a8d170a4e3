export { closeHardwareSteps, submitOnDevice } from './submitOnDevice';
export { HardwareStepsSelectorsIDs } from './testIds';
export { useHardwareWalletSubmit } from './useHardwareWalletSubmit';

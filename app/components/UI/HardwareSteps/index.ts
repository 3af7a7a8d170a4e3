export { closeHardwareSteps, submitOnDevice } from './submitOnDevice';
export { HardwareStepsSelectorsIDs } from './testIds';

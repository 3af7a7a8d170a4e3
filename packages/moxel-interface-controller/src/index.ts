export { constructState, formatAccountSelectorStateValue } from './constructState';
export { getDefaultMoxelInterfaceControllerState, MoxelInterfaceController } from './MoxelInterfaceController';
export type {
  MoxelInterface,
  MoxelInterfaceControllerActions,
  MoxelInterfaceControllerEvents,
  MoxelInterfaceControllerMessenger,
  MoxelInterfaceControllerMethods,
  MoxelInterfaceControllerState,
} from './types';

/** Keeps the interfaces that Moxels have open, and what people type there. */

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

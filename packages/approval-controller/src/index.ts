/** Holds the requests that wait for the user's answer. */

export {
  ApprovalController,
  type ApprovalControllerMessenger,
  type ApprovalControllerOptions,
  getDefaultApprovalControllerState,
} from './ApprovalController';
export type {
  AcceptOptions,
  AcceptResult,
  AcceptResultCallbacks,
  AddApprovalOptions,
  AddResult,
  ApprovalControllerActions,
  ApprovalControllerEvents,
  ApprovalControllerMethods,
  ApprovalControllerState,
  ApprovalFlow,
  ResultOptions,
} from './types';

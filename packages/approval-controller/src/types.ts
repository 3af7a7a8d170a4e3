import type { ActionsOf, ControllerGetStateAction, ControllerStateChangeEvent } from '@nembra/controller-host';
import type { ApprovalRequest, Json } from '@nembra/primitives';

export type ApprovalFlow = {
  id: string;
  /** Shown while the flow waits between two approvals. */
  loadingText: string | null;
};

export type ApprovalControllerState = {
  pendingApprovals: Record<string, ApprovalRequest>;
  /** The last one is the current flow. */
  approvalFlows: ApprovalFlow[];
};

export type AddApprovalOptions = {
  /** The request's id; generated if absent. */
  id?: string;
  origin: string;
  type: string;
  requestData?: Record<string, Json>;
  requestState?: Record<string, Json>;
  expectsResult?: boolean;
};

export type AcceptOptions = {
  /** Resolve only after the requester has reported its result. */
  waitForResult?: boolean;
  /** Keep the request open until the result is reported. */
  deleteAfterResult?: boolean;
};

export type AcceptResult = { value?: unknown };

/** Callbacks by which a requester reports how its work ended. */
export type AcceptResultCallbacks = {
  success(value?: unknown): void;
  error(error: Error): void;
};
export type AddResult = { value?: unknown; resultCallbacks?: AcceptResultCallbacks };

export type ResultOptions = {
  /** The id of a flow that ends first. */
  flowToEnd?: string;
  title?: string;
  icon?: string | null;
  header?: Json[];
  footer?: Json[];
};

export type ApprovalControllerMethods = {
  /** Resolves with the value of the acceptance, or rejects with the error of the rejection. */
  addRequest(request: AddApprovalOptions, shouldShowRequest: boolean): Promise<unknown>;
  acceptRequest(id: string, value?: unknown, options?: AcceptOptions): Promise<AcceptResult>;
  /** Throws if there is no request with this id. */
  rejectRequest(id: string, error: unknown): void;
  hasRequest(query: { id?: string; origin?: string; type?: string }): boolean;
  updateRequestState(update: { id: string; requestState: Record<string, Json> }): void;
  startFlow(options?: { id?: string; loadingText?: string; show?: boolean }): { id: string };
  endFlow(flow: { id: string }): void;
  setFlowLoadingText(flow: { id: string; loadingText: string | null }): void;
  showSuccess(options?: ResultOptions & { message?: string | Json[] }): Promise<void>;
  showError(options?: ResultOptions & { error?: string | Json[] }): Promise<void>;
};

export type ApprovalControllerActions =
  | ControllerGetStateAction<'ApprovalController', ApprovalControllerState>
  | ActionsOf<'ApprovalController', ApprovalControllerMethods>;

export type ApprovalControllerEvents = ControllerStateChangeEvent<'ApprovalController', ApprovalControllerState>;

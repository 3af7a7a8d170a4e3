/** The workflows of a wallet. They outlast the screens that show them. */
export { getVornWorkflows } from './getVornWorkflows';
export { findOwnVornPayment } from './ownPayments';
export { hasSubmittedOrderPayment, isVornRefusal } from './paymentEvidence';
export { isPast, requireDue, requireVornContracts, retrySync } from './payments';
export { getPointDecimals } from './payouts';
export { requireReceiptProof } from './settlement';
export { signVornTypedData, VornSigningError } from './signing';
export type * from './types';
export { VornWorkflowTimeoutError } from './types';
export type { VornWorkflows } from './VornWorkflows';
export { isVornAppForeground } from './WorkflowLoader';

import type { TransactionMeta } from '@nembra/transaction-controller';

/**
 * Prefix of a transaction's action id: after its confirmation, the user returns to the VORN screen that requested it.
 */
export const VORN_RETURN_TO_SOURCE_ACTION_ID_PREFIX = 'vorn-return-to-source:';

const STAGES = ['exchange-approval', 'exchange-buy', 'order-payment', 'workflow'] as const;
export type VornReturnToSourceStage = (typeof STAGES)[number];

export function createVornReturnToSourceActionId(stage: VornReturnToSourceStage = 'workflow'): string {
  return `${VORN_RETURN_TO_SOURCE_ACTION_ID_PREFIX}${stage}:${crypto.randomUUID()}`;
}

export function isVornReturnToSourceActionId(value: unknown): value is string {
  return typeof value === 'string' && value.startsWith(VORN_RETURN_TO_SOURCE_ACTION_ID_PREFIX);
}

export function getVornReturnToSourceStage(value: unknown): VornReturnToSourceStage | undefined {
  if (!isVornReturnToSourceActionId(value)) return undefined;
  const [text] = value.slice(VORN_RETURN_TO_SOURCE_ACTION_ID_PREFIX.length).split(':');
  return STAGES.find((stage) => stage === text) ?? 'workflow';
}

export function isVornReturnToSourceTransaction(transaction: TransactionMeta | undefined): boolean {
  return isVornReturnToSourceActionId(transaction?.actionId);
}

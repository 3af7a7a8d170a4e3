/*
 * Gathers the names that transaction metrics have in common: the event definitions, which the
 * builders tell apart by their `category`, and the fixed strings for places and tooltips. `as
 * const` keeps each value as a literal type, so a mistyped one can be caught when the code is
 * compiled.
 */
import { KestlyticsEvents } from '~/core/Analytics';

/** The events of a transaction that are reported. */
export const TRANSACTION_EVENTS = {
  TRANSACTION_ADDED: KestlyticsEvents.TRANSACTION_ADDED,
  TRANSACTION_APPROVED: KestlyticsEvents.TRANSACTION_APPROVED,
  TRANSACTION_FINALIZED: KestlyticsEvents.TRANSACTION_FINALIZED,
  TRANSACTION_REJECTED: KestlyticsEvents.TRANSACTION_REJECTED,
  TRANSACTION_SUBMITTED: KestlyticsEvents.TRANSACTION_SUBMITTED,
} as const;

// Reports are built on these: never change a value.
export const CONFIRMATION_EVENT_LOCATIONS = {
  APPROVE: 'approve',
  CONTRACT_DEPLOYMENT: 'contract_deployment',
  CONTRACT_INTERACTION: 'contract_interaction',
  PERSONAL_SIGN: 'personal_sign',
  TYPED_SIGN_V1: 'typed_sign_v1',
  TYPED_SIGN_V3_V4: 'typed_sign_v3_v4',
  STAKING_DEPOSIT: 'staking_deposit',
  STAKING_WITHDRAWAL: 'staking_withdrawal',
  STAKING_CLAIM: 'staking_claim',
  TRANSFER: 'transfer',
} as const;

export const TOOLTIP_TYPES = { NETWORK_FEE: 'network_fee', REWARD_FREQUENCY: 'reward_frequency' } as const;

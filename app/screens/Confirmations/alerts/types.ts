/*
 * Defines the shape that the alert hooks return and the fixed names it uses for severities, kinds
 * of alert and rows. `Severity` and `RowAlertKey` are each both a constant object and a type of
 * the same name, so one import serves for values and annotations. The hooks return arrays of
 * `Alert`, with an empty array meaning that nothing is wrong.
 */
import type { ReactNode } from 'react';

export const Severity = { Info: 'info', Warning: 'warning', Danger: 'danger' } as const;
/**
 * The union of the object's values: 'info', 'warning' or 'danger'. It follows the object, so a new
 * entry extends the type too.
 */
export type Severity = (typeof Severity)[keyof typeof Severity];

/**
 * Some values are also parts of translation keys: the alert on trading rights looks up
 * `alert_system.${key}.title`. Changing a value can therefore break texts as well as comparisons.
 */
export const AlertKeys = {
  AccountNoFunds: 'account_no_funds',
  AccountTypeUpgrade: 'account_type_upgrade',
  AddressPoisoning: 'address_poisoning',
  AddressTrustSignalMalicious: 'address_trust_signal_malicious',
  AddressTrustSignalWarning: 'address_trust_signal_warning',
  BatchedApprovals: 'batched_approvals',
  BatchedUnusedApprovals: 'batched_unused_approvals',
  Blockaid: 'blockaid',
  BurnAddress: 'burn_address',
  DomainMismatch: 'domain_mismatch',
  ExcessiveFee: 'excessive_fee',
  ExchangePayment: 'exchange_payment',
  FirstTimeInteraction: 'first_time_interaction',
  GasEstimateFailed: 'gas_estimate_failed',
  HeadlessBuyError: 'headless_buy_error',
  HiddenOrder: 'hidden_order',
  InsufficientBalance: 'insufficient_balance',
  InsufficientPayTokenBalance: 'insufficient_pay_token_balance',
  InsufficientPayTokenFees: 'insufficient_pay_token_fees',
  InsufficientTokenBalance: 'insufficient_token_balance',
  MalformedSignIn: 'malformed_sign_in',
  MoxelInsight: 'moxel_insight',
  NoPayTokenQuotes: 'no_pay_token_quotes',
  OriginTrustSignalMalicious: 'origin_trust_signal_malicious',
  OriginTrustSignalWarning: 'origin_trust_signal_warning',
  PayMinimum: 'pay_minimum',
  PendingTransaction: 'pending_transaction',
  PerpsDepositMinimum: 'perps_deposit_minimum',
  RewardsSignIn: 'rewards_sign_in',
  SignedHash: 'signed_hash',
  StakeOfAnother: 'stake_of_another',
  TokenContractAddress: 'token_contract_address',
  TokenTrustSignalMalicious: 'token_trust_signal_malicious',
  TokenTrustSignalWarning: 'token_trust_signal_warning',
  TradingKey: 'trading_key',
  UnreadableAmount: 'unreadable_amount',
  UnseenOrder: 'unseen_order',
} as const;

/**
 * Names the rows that an alert can be attached to. Use the constants and not the strings, since
 * the spelling varies: 'IncomingTokens' starts with a capital letter.
 */
export const RowAlertKey = {
  Amount: 'amount',
  AccountTypeUpgrade: 'accountTypeUpgrade',
  BatchedApprovals: 'batchedApprovals',
  Blockaid: 'blockaid',
  EstimatedFee: 'estimatedFee',
  FromToAddress: 'fromToAddress',
  PayWith: 'payWith',
  PayWithFee: 'payWithFee',
  PendingTransaction: 'pendingTransaction',
  RequestFrom: 'requestFrom',
  IncomingTokens: 'IncomingTokens',
  InteractingWith: 'interactingWith',
  Spender: 'spender',
} as const;
export type RowAlertKey = (typeof RowAlertKey)[keyof typeof RowAlertKey];

export type Alert = {
  /** One of `AlertKeys`, or one of them with "_" and a suffix. */
  key: string;
  /** The row that the alert is about. Without it, the alert is about the whole request. */
  field?: RowAlertKey;
  severity: Severity;
  title?: string;
  /**
   * May be an element as well as a string, so code that reads it cannot assume text.
   */
  message: ReactNode;
  /**
   * Plain strings that go with the message, such as the address it is about.
   */
  alertDetails?: string[];
  /** Replaces the message and its details in the sheet. */
  content?: ReactNode;
  /** While this alert is present, the request cannot be confirmed. */
  isBlocking?: boolean;
};

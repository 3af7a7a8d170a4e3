/**
 * Names the values that describe a security check: its result, the reason and the source.
 * `ResultType` and `Reason` each exist twice, as an object for reading values at run time and as a
 * type that is the union of those values.
 */
export const ResultType = {
  Benign: 'Benign',
  Malicious: 'Malicious',
  Warning: 'Warning',
  Failed: 'Failed',
  RequestInProgress: 'RequestInProgress',
} as const;
export type ResultType = (typeof ResultType)[keyof typeof ResultType];

/**
 * Unlike in `ResultType`, keys and values differ here: `Reason.rawSignatureFarming` is
 * 'raw_signature_farming', so compare with the values.
 */
export const Reason = {
  approvalFarming: 'approval_farming',
  blurFarming: 'blur_farming',
  maliciousDomain: 'malicious_domain',
  other: 'other',
  permitFarming: 'permit_farming',
  rawNativeTokenTransfer: 'raw_native_token_transfer',
  rawSignatureFarming: 'raw_signature_farming',
  seaportFarming: 'seaport_farming',
  setApprovalForAllFarming: 'set_approval_for_all_farming',
  tradeOrderFarming: 'trade_order_farming',
  transferFarming: 'transfer_farming',
  transferFromFarming: 'transfer_from_farming',
  failed: 'failed',
  notApplicable: 'not_applicable',
  requestInProgress: 'request_in_progress',
} as const;
export type Reason = (typeof Reason)[keyof typeof Reason];

export const SecurityAlertSource = { API: 'api', Local: 'local' } as const;

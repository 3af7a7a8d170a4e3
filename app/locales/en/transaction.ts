export const transactionTexts = {
  contains_zero_width: 'it holds an invisible character',
  /** Shown between a character and the one that it looks like. */
  similar_to: 'looks like',
  tokenContractAddressWarning_1: 'This is the address of a ',
  tokenContractAddressWarning_2: "token's contract",
  tokenContractAddressWarning_3: '. What is sent there is usually lost.',
  pending: 'Pending',
  confirmed: 'Confirmed',
  failed: 'Failed',
  canceled: 'Cancelled',
  canceling: 'Cancelling',
  speed_up: 'Speed up',
  unblock: 'Unblock',
  sign: 'Sign',
  cancel: 'Cancel',
  cancel_payment: 'Cancel payment',
  mismatched_qr_request_id: 'This code answers another request. Scan the code that your device shows for this one.',
} as const;

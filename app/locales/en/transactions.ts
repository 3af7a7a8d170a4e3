export const transactionsTexts = {
  approve: 'Confirm',
  view_full_history_on: 'View full history on',
  from_device_label: 'from this phone',
  import_wallet_row: 'Account added to this phone',
  import_wallet_label: 'Account added',
  import_wallet_tip:
    'What is listed below this date happened before the account was added to this phone. Vornel knows of it from the networks.',
  paid_by_nembra: 'Paid by Vornel',
  speed_up_title: 'Speed it up?',
  speed_up_description:
    'The same transaction is sent again with a higher fee. Only one of the two can go through, and you pay only its fee.',
  cancel_title: 'Cancel this transaction?',
  cancel_description:
    'This works only if the network takes the cancel first. You then pay the fee of the cancel and nothing else.',
  cancel_confirm: 'Try to cancel',
  fee_so_far: 'Fee so far, at most',
  new_fee: 'New fee, at most',
  cannot_pay: "This account doesn't have enough {{symbol}} for the higher fee.",
  nothing_left_for_fee:
    "This payment leaves no {{symbol}} for a higher fee, so it can't be sped up. You can cancel it and send it again.",
  no_longer_pending:
    "This transaction isn't waiting any more, so it can't be changed. Your activity shows how it ended.",
  replacement_failed: "The network didn't take this. Try again: the transaction can't go through twice.",
  fee_outdated: 'The network fee has risen',
  fee_outdated_description: 'No block would take this payment any more. Cancel it, and send it again.',
  not_sent: 'Not sent. It still waits for you to sign it.',
  gas_modal: { speed: 'Speed' },
} as const;

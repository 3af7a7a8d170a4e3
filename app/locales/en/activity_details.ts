export const activityDetailsTexts = {
  title: 'Transaction',
  not_found: "This transaction isn't in the activity of this account.",
  status: 'Status',
  date: 'Date',
  from: 'From',
  to: 'To',
  save_contact: 'Save as contact',
  spender: 'Spender',
  contract: 'Contract',
  you_paid: 'You paid',
  you_got: 'You got',
  network: 'Network',
  network_fee: 'Network fee',
  highest_fee: 'Network fee, at most',
  bridge_fee: 'Bridge fee',
  gas_token_fee: 'Network fee, in a token',
  bandwidth_fee: 'Bandwidth',
  energy_fee: 'Energy',
  transaction_fee: 'Transaction fee',
  total: 'Total',
  highest_total: 'Total, at most',
  swap_again: 'Swap again',
  wrap_again: 'Wrap again',
  unwrap_again: 'Unwrap again',
  convert_again: 'Convert again',
  retry: 'Try again',
  open_predict: 'Open Predict',
  open_perps: 'Open perps',
  open_money: 'Open money account',
  nonce: 'Nonce',
  transaction_id: 'Transaction ID',
  copy_transaction_id: 'Copy transaction ID',
  copy_address: 'Copy address',
  unknown_token: 'Unknown token',
  view_on_block_explorer: 'View on block explorer',
  waiting_for: 'Waiting for {{time}}',
  sent_at: 'Sent {{time}}',
  unsigned: {
    title: 'Waiting for your signature',
    text: 'Vornel was closed before your device signed this. Nothing was sent.',
  },
  advice: {
    unanswered:
      "The network hasn't said that it got this. Check your connection: Vornel tries again by itself. It may still arrive, so don't send it a second time.",
    choices:
      'Speed up pays a higher fee, so that it goes sooner. Cancel stops it if it is not too late, and costs a fee as well.',
    queued: 'It waits for an earlier transaction of this account. Speed up or cancel that one first.',
    gap: 'An earlier payment of this account was never sent, and this one waits for its place. "Unblock" fills that place with a payment of nothing to yourself, which costs only the network fee.',
    carried:
      "Your money has left, and a service is carrying it to where it belongs. That can take a while. Don't pay a second time.",
    returning:
      "The service couldn't complete your payment and says that it is sending the money back. It isn't in your account yet.",
    canceling: 'Your cancel is on its way. Until the network takes it, the transaction itself can still go through.',
  },
  open_allowance: {
    title: '{{amount}} can still be taken by the service',
    text: 'You allowed the service more than it took. An order that is still open there may need it. Taking the permission back costs a network fee.',
    take_back: 'Take the permission back',
  },
  outcomes: {
    canceled: { title: 'Stopped in time', text: 'The network took your cancel. Only its fee is spent.' },
    cancel_too_late: {
      title: 'The cancel came too late',
      text: 'The network had already taken this transaction. The cancel cost nothing.',
    },
    out_of_gas: {
      title: 'The fee limit was too low',
      text: 'The network stopped it halfway. Nothing has moved, only the fee is spent.',
    },
    reverted: { title: 'The contract refused it', text: 'Nothing has moved, only the fee is spent.' },
    dropped: {
      title: 'Another transaction took its place',
      text: 'The network took another transaction of this account with the same nonce. If you sped this one up in another app, it went through as that one: look before you send again.',
    },
    refused: { title: "It didn't reach the network", text: 'Nothing has moved and no fee is spent.' },
    lost: {
      title: 'The network has lost this transaction',
      text: 'No block holds it so far. Look at the block explorer before you send again.',
    },
    pay_refunded: {
      title: 'The money came back',
      text: "The payment couldn't be completed. What you had paid was sent back to your account. Only fees are spent.",
    },
    pay_refund_unseen: {
      title: 'The service says the money came back',
      text: "The payment couldn't be completed. Vornel doesn't see the money on the network yet, so look at your balance before you pay again.",
    },
    pay_unseen: {
      title: 'The service says it has arrived',
      text: "Vornel doesn't see the money on the network itself. If it is missing, ask the service.",
    },
    pay_failed: {
      title: "The payment didn't arrive",
      text: "The service that carried it couldn't complete it. Look at your balance before you pay again.",
    },
    pay_interrupted: {
      title: 'The payment was interrupted',
      text: 'Vornel was closed before all of it was sent. What has not left is still in your account. Look at your balance before you pay again.',
    },
    pay_repeated: {
      title: "This wasn't sent",
      text: 'Another payment from this account was sent with the same number, and the network takes only one of them. Check your activity, and try again if you still want this.',
    },
    pay_spent: {
      title: 'The balance had changed',
      text: "The account no longer had enough of what was to pay. The payment wasn't sent.",
    },
    pay_unused: {
      title: 'You bought {{bought}}',
      text: "Your purchase arrived, but couldn't be used for the payment. The {{bought}} are in your account.",
    },
  },
} as const;

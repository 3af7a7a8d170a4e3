export const alertSystemTexts = {
  review_alert: 'Review alert',
  review_alerts: 'Review alerts',
  alert_modal: {
    title: 'Alert',
    alert_details: 'Details',
    previous: 'Previous alert',
    next: 'Next alert',
  },
  confirm_modal: {
    title: 'This is known theft',
    checkbox_label: 'I understand the risk and want to go on',
    blockaid_message: "If you confirm this {{requestType}}, thieves can take what you own. It can't be undone.",
    blockaid_message_with_amount:
      "If you confirm this {{requestType}}, thieves can take {{amount}}. It can't be undone.",
  },
  address_poisoning: {
    title: 'Looks like an address you know',
    message: "It begins and ends like one that you have paid or saved, but it isn't the same. Compare every letter.",
  },
  address_trust: {
    malicious_title: 'This address is known for theft',
    malicious_message: "What you send or allow here will most likely be stolen. It can't be undone.",
    warning_title: 'This address has been reported',
    warning_message: 'Others have warned of it. Go on only if you know whose it is.',
    too_many_message: 'This request names too many addresses to check them all. Go on only if you trust who asks.',
  },
  origin_trust: {
    malicious_title: 'This site is known for theft',
    malicious_message: 'Whatever it asks you to confirm, it is after your money.',
    warning_title: 'This site looks suspicious',
    warning_message: 'Check its name letter by letter. It may copy a site that you trust.',
  },
  batched_approvals: {
    title: 'This changes who may take your money',
    message: 'Before you confirm, read what is permitted in step {{steps}}.',
  },
  burn_address: {
    title: 'Nobody owns this address',
    message: 'What you send to this address is destroyed. Nobody can ever use it or send it back.',
  },
  domain_mismatch: {
    title: 'This sign-in is for another site',
    message:
      "The site that asks isn't the one that the message names. It may be trying to get into your account there.",
  },
  rewards_sign_in: {
    title: 'This signs in to your rewards',
    message: 'No site needs this signature. Whoever gets it can claim your rewards.',
  },
  hidden_order: {
    title: 'This is an order that nobody can read',
    message:
      'It can do anything with the money in your perps account: trade it, or move it away. Only sign it if you have just done something on the exchange yourself.',
  },
  signed_hash: {
    title: 'This can be a payment that nobody can read',
    message:
      'If this account owns a smart wallet, such as the one for predictions, whoever gets this signature may be able to empty it. Only sign it if you have just asked for it on a site that you trust.',
    of_call:
      'If this account owns a smart wallet, such as the one for predictions, this can be enough to empty it. Only confirm it if you have just asked for it on a site that you trust.',
  },
  stake_of_another: {
    title: 'Somebody else would get your stake',
    message: 'What you stake or unstake with this belongs to {{address}} from then on, not to you.',
  },
  unseen_order: {
    title: 'This can be an order that nobody can read',
    message:
      'Whoever takes it up may get your tokens or NFTs for next to nothing. Only go on if you have just made an order yourself on a site that you trust.',
  },
  exchange_payment: {
    title: 'This can take the money out of your perps account',
    message:
      'Whoever gets this signature can carry it out at once. Before you sign, check who gets the money, and how much.',
  },
  trading_key: {
    title: 'This lets somebody trade for you',
    message: 'Whoever asks gets a key that can trade with all the money in your perps account, without asking again.',
  },
  malformed_sign_in: {
    title: "This sign-in isn't in the usual form",
    message: 'It may still sign you in, and it may say more than that. Read all of it before you confirm.',
  },
  upgrade_account: {
    title: 'This also upgrades your account',
    message:
      'To do all steps at once, your account becomes a smart account on this network. Its address and its money stay.',
    learn_more: 'Learn more',
  },
  gas_estimate_failed: {
    title: 'This will probably fail',
    message: "The network couldn't work out what this transaction needs. If it fails, you still pay the network fee.",
    low_limit:
      'The gas limit is lower than this transaction needs. Raise it in the fee settings, or the network fee is lost.',
  },
  excessive_fee: {
    title: 'The network fee is very high',
    message:
      'You would pay {{fee}} in fees, many times what the fastest transactions pay right now. Choose another speed, unless you are sure.',
  },
  insufficient_balance: {
    title: 'Not enough {{symbol}}',
    for_fee: 'You need {{missing}} more to pay the network fee.',
    for_amount_and_fee: 'You need {{missing}} more for this amount and the network fee.',
    for_fee_token: 'You need {{missing}} more to pay the fee with it.',
    of_token: 'This is more {{symbol}} than the account has.',
  },
  token_contract_address: {
    title: "This is a token's own address",
    message: 'It belongs to the contract of a token, not to a person. What you send there is almost always lost.',
  },
  unreadable_amount: {
    title: "This token doesn't say how it counts",
    message:
      "{{amount}} of the token's smallest units would leave. That may be very little or all you have. Cancel and try again, unless you are sure.",
  },
  account_no_funds: {
    title: 'Nothing to pay with',
    message: 'This account has no money yet. Add some first, then come back.',
  },
  headless_buy_error: {
    title: "The purchase didn't work",
  },
  pay_too_little: {
    title: 'Not enough {{symbol}}',
    message:
      "The account doesn't have enough {{symbol}} for this amount and its fees. Enter less, or pay with something else.",
  },
  pay_too_little_for_fee: {
    title: 'Not enough {{symbol}} for the fee',
    message:
      'The account needs a little more {{symbol}} for the network fee. Pay with something else, or add some first.',
  },
  pay_no_price: {
    title: "{{symbol}} can't be used right now",
    message: "Vornel doesn't know its price at the moment. Choose another token, or wait a little.",
  },
  pay_no_quote: {
    title: 'No way to pay found',
    message:
      'Nobody can turn {{symbol}} into what is needed right now. Try another amount, or pay with something else.',
    offline: "You're offline, so there is no price. Your amount is kept. Nothing was sent.",
    refused:
      "A service offered to carry this payment, but in a way that Vornel can't check. Nothing was signed. Choose another token to pay with, or try again later.",
  },
  pay_minimum: {
    title: 'The amount is too small',
    message: 'Enter at least {{minimum}}.',
  },
  pending_transaction: {
    title: 'An earlier payment is on its way',
    message: 'Your balance still counts the money of an earlier payment. You can pay as soon as it has left.',
    learn_more: 'Learn more',
  },
} as const;

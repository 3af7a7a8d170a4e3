export const bridgeTransactionDetailsTexts = {
  progress: 'Progress of the bridge',
  sent: 'Sent',
  leaving: 'It is leaving {{from}}.',
  on_its_way: 'It has left {{from}} and is on its way to {{to}}.',
  usual_time: 'This usually takes {{time}}.',
  unheard: "The bridge isn't answering just now. What you sent isn't lost: it is asked about again.",
  undelivered: {
    title: "The bridge didn't deliver",
    text: 'The money has left your account, but it has not arrived on the other network. Bridges usually send it back: look at your balances, and ask the bridge with the transaction ID.',
  },
  unfilled: { title: 'Nobody filled your order', text: 'Nothing has been traded. You can try again.' },
  networks: 'Networks',
  source_transaction_id: 'Sent with',
  destination_transaction_id: 'Arrived with',
  view_on_block_explorer: 'View on block explorer',
} as const;

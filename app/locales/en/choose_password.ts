export default {
  inviter_wallet_required_help: 'You need an inviter to join VORN.',
  inviter_wallet_self_error: "A wallet can't invite itself.",
  invalid_inviter_wallet: "That isn't a wallet address. Check it with your inviter.",
  vorn_registration_failed: "The registration didn't go through. Your wallet is safe. Try again later.",
} as const;

export default {
  inviter_unavailable: "This wallet can't invite you. Ask your inviter to check their address.",
} as const;

export const buildSubscriptionCampaignCompositeKey = (subscriptionId: string, campaignId: string) =>
  `${subscriptionId}:${campaignId}`;

/** For the transactions of one type. */
export const buildSubscriptionVipTransactionCompositeKey = (subscriptionId: string, type: string) =>
  `${subscriptionId}:${type}`;

/** For the toast that tells a subscription how a campaign of a kind has ended. */
export const buildCampaignOutcomeToastCompositeKey = (
  campaignType: string,
  subscriptionId: string,
  campaignId: string,
) => `${campaignType}:${subscriptionId}:${campaignId}`;

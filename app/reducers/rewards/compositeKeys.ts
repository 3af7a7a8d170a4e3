export const buildSubscriptionCampaignCompositeKey = (subscriptionId: string, campaignId: string) =>
  `${subscriptionId}:${campaignId}`;

/** The key of a subscription's VIP transactions of one type. */
export const buildSubscriptionVipTransactionCompositeKey = (subscriptionId: string, type: string) =>
  `${subscriptionId}:${type}`;

/** The key of the toast that shows a subscription the outcome of a campaign. */
export const buildCampaignOutcomeToastCompositeKey = (
  campaignType: string,
  subscriptionId: string,
  campaignId: string,
) => `${campaignType}:${subscriptionId}:${campaignId}`;

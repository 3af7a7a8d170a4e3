/** Joins the texts of the rewards. */
export const rewardsCampaignsTexts = {} as const;

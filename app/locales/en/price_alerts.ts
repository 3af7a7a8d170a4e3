export const priceAlertsTexts = {} as const;

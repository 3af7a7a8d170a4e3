/** The periods over which a move is measured. They are stored: add new ones, never change one. */
export const PRICE_ALERT_PERIODS = ['1h', '24h'] as const;
export type PriceAlertPeriod = (typeof PRICE_ALERT_PERIODS)[number];

type Common = { id: string; asset: string; threshold: number; recurring: boolean; active: boolean };
/** Fires when the price of one whole unit crosses the threshold, in the currency that the user typed it in. */
export type TargetAlert = Common & { type: 'price'; currency: string };
/** Fires when the price has moved by this percentage within the period. */
export type PercentAlert = Common & { type: 'percent'; period: PriceAlertPeriod; direction: 'up' | 'down' };
export type PriceAlert = TargetAlert | PercentAlert;

export type NewTargetAlert = Omit<TargetAlert, 'id' | 'type' | 'active'>;
export type NewPercentAlert = Omit<PercentAlert, 'id' | 'type' | 'active'>;
export type PriceAlertPatch = Partial<
  Omit<TargetAlert, 'id' | 'type' | 'asset'> & Omit<PercentAlert, 'id' | 'type' | 'asset'>
>;

/** The campaign by whose link the user found the app. */
export type AttributionRecord = {
  utm_source?: string;
  utm_medium?: string;
  utm_campaign?: string;
  utm_term?: string;
  utm_content?: string;
  attribution_id?: string;
  /** Milliseconds since the epoch. */
  capturedAt: number;
};

export type AttributionState = { attribution: AttributionRecord | null };

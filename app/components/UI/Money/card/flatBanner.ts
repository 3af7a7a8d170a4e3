/** Gives a banner the padding and rounded corners of the sections around it, and no left border. */
export const FLAT_BANNER_ALERT_STYLE = {
  borderLeftWidth: 0,
  borderRadius: 16,
  paddingTop: 12,
  paddingRight: 16,
  paddingBottom: 12,
  paddingLeft: 16,
} as const;

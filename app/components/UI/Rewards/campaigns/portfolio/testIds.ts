export const CAMPAIGN_PORTFOLIO_TEST_IDS = { CONTAINER: 'campaign-portfolio-container' } as const;

export const PREDICT_THE_PITCH_PORTFOLIO_TEST_IDS = {
  CONTAINER: 'predict-the-pitch-portfolio-container',
  ROW: 'predict-the-pitch-portfolio-row',
  LOADING: 'predict-the-pitch-portfolio-loading',
  ERROR: 'predict-the-pitch-portfolio-error',
  EMPTY: 'predict-the-pitch-portfolio-empty',
} as const;

export const productSafetyEvents = {
  SCAM_QUESTIONNAIRE_VIEWED: 'Scam Questionnaire Viewed',
  SCAM_QUESTIONNAIRE_COMPLETED: 'Scam Questionnaire Completed',
  SCAM_QUESTIONNAIRE_SUPPORT_CONTACTED: 'Scam Questionnaire Support Contacted',
} as const;

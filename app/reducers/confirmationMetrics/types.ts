export type ConfirmationMetrics = {
  properties: Record<string, unknown>;
  sensitiveProperties: Record<string, unknown>;
};

export type ConfirmationMetricsState = {
  /** By the id of the transaction or the batch. */
  metricsById: Record<string, ConfirmationMetrics>;
};

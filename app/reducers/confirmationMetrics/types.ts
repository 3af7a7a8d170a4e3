export type ConfirmationMetrics = {
  properties: Record<string, unknown>;
  sensitiveProperties: Record<string, unknown>;
};

export type ConfirmationMetricsState = {
  /** By transaction or batch id. */
  metricsById: Record<string, ConfirmationMetrics>;
};

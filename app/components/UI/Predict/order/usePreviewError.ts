import type { OrderPreview } from '@nembra/predict-controller';
import type { UseQueryResult } from '@tanstack/react-query';
import { useState } from 'react';

/** Why an order has no preview. A query forgets its error when it asks again, but this one stays until the answer. */
export function usePreviewError(query: UseQueryResult<OrderPreview>): Error | undefined {
  const { data, error, errorUpdatedAt, isPlaceholderData } = query;
  const [last, setLast] = useState<{ error: Error; at: number }>();
  if (error && error !== last?.error) setLast({ error, at: errorUpdatedAt });
  if (error) return error;
  const isAnswered = data !== undefined && !isPlaceholderData;
  // With another order, the query has another time or none.
  return !isAnswered && last?.at === errorUpdatedAt ? last.error : undefined;
}

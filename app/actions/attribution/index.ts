import type { AttributionRecord } from '~/reducers/attribution/types';

export const saveAttribution = (payload: Omit<AttributionRecord, 'capturedAt'>) =>
  ({ type: 'SAVE_ATTRIBUTION', attribution: { ...payload, capturedAt: Date.now() } }) as const;
export const clearAttribution = () => ({ type: 'CLEAR_ATTRIBUTION' }) as const;

/*
 * Turns the time left until a moment into text and renders again every second to keep it current.
 */
import { correctedNow } from '@nembra/controller-host';
import { useState } from 'react';
import { useInterval } from '~/hooks/useInterval';

export const COUNTDOWN_INTERVAL_MS = 1000;

/** "2:31", or "1:02:31" with hours. */
export function formatTimeLeft(leftMs: number): string {
  const seconds = Math.max(0, Math.ceil(leftMs / 1000));
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60];
  const parts = hours > 0 ? [hours, String(minutes).padStart(2, '0')] : [minutes];
  return [...parts, String(seconds % 60).padStart(2, '0')].join(':');
}

/** The time left until `untilMs`, updated every second. */
export function useCountdown(untilMs: number): string {
  // The stored value is never read. Setting it only causes a render, which reads the clock afresh.
  const [, setNow] = useState(0);
  useInterval(() => setNow(correctedNow()), { delay: COUNTDOWN_INTERVAL_MS });
  return formatTimeLeft(untilMs - correctedNow());
}

import { isRecord } from '@nembra/primitives';
import type { CardEntryPoint } from './metrics';

/** The screen from which somebody was sent to sign in to the card, and to which they come back. */
export type LinkFlowOrigin = { screen: string; params?: object; entrypoint?: CardEntryPoint };

export const isLinkFlowOrigin = (value: unknown): value is LinkFlowOrigin =>
  isRecord(value) && typeof value.screen === 'string';

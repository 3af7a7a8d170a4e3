import { AnimationDuration } from '@nembra/design-system';

export const MONEY_SHEET_ENTRANCE_DURATION_MS = AnimationDuration.Regularly;
export const MONEY_SHEET_ENTRANCE_STAGGER_MS = 60;
export const MONEY_SHEET_ENTRANCE_TRANSLATE_Y = 12;

/** The parts of a sheet, in the order of their animation. */
export const MoneySheetEntranceStep = { Illustration: 0, Title: 1, Description: 2, Footer: 3 } as const;
export type MoneySheetEntranceStep = (typeof MoneySheetEntranceStep)[keyof typeof MoneySheetEntranceStep];

export const moneySheetEntranceDelay = (step: MoneySheetEntranceStep): number => step * MONEY_SHEET_ENTRANCE_STAGGER_MS;

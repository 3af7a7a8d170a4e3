import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { ExistingUserSheet, NewUserSheet } from './PrePromptSheet';
import { PushNudgeSheet } from './PushNudgeSheet';

export const PUSH_NOTIFICATION_SHEETS: ScreenTable = {
  [RouteNames.SHEET.PUSH_PRE_PROMPT_NEW_USER]: { getComponent: () => NewUserSheet },
  [RouteNames.SHEET.PUSH_PRE_PROMPT_EXISTING_USER]: { getComponent: () => ExistingUserSheet },
  [RouteNames.SHEET.PUSH_NOTIFICATION_NUDGE]: { getComponent: () => PushNudgeSheet },
};

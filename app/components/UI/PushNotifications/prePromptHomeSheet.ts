import { ReduxService } from '~/core/redux/ReduxService';
import { usePushPrePromptSheet } from '~/hooks/notifications/usePushPrePromptSheet';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';

const { MODAL, SHEET } = RouteNames;

/** Asks once whether the user wants push notifications. */
export const pushPrePromptSheet = {
  useIsDue: (): boolean => usePushPrePromptSheet() !== undefined,
  open(navigate: NavigationReference['navigate']): void {
    const hasList = selectIsNembraNotificationsEnabled(ReduxService.store.getState());
    const screen = hasList ? SHEET.PUSH_PRE_PROMPT_EXISTING_USER : SHEET.PUSH_PRE_PROMPT_NEW_USER;
    navigate(MODAL.ROOT_MODAL_FLOW, { screen });
  },
};

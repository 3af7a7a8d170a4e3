import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';

/** Which questions about push notifications the user has been asked. */
export type PushPermissionState = {
  /** The phone has shown its permission prompt. */
  isOsPromptRequested: boolean;
  /** The user has answered the wallet's own question, which comes before the phone's. */
  isPrePromptAnswered: boolean;
};

export const pushPermissionReducer = createSliceReducer<
  PushPermissionState,
  CreatedActions<typeof import('~/actions/pushPermission')>
>(
  { isOsPromptRequested: false, isPrePromptAnswered: false },
  {
    PUSH_OS_PROMPT_REQUESTED: () => ({ isOsPromptRequested: true }),
    PUSH_PRE_PROMPT_ANSWERED: () => ({ isPrePromptAnswered: true }),
  },
);

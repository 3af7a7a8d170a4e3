import { type CreatedActions, createSliceReducer } from '~/reducers/createSliceReducer';

/** What the user has been asked about pushes. */
export type PushPermissionState = {
  /** The phone has put its own question. */
  isOsPromptRequested: boolean;
  /** The wallet has asked first, and knows the answer. */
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

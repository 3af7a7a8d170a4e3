export const pushOsPromptRequested = () => ({ type: 'PUSH_OS_PROMPT_REQUESTED' }) as const;
export const pushPrePromptAnswered = () => ({ type: 'PUSH_PRE_PROMPT_ANSWERED' }) as const;

/** Which of the two amount screens opens for the chosen token. */
export const EARN_INPUT_VIEW_ACTIONS = { DEPOSIT: 'DEPOSIT', WITHDRAW: 'WITHDRAW' } as const;
export type EarnInputViewAction = (typeof EARN_INPUT_VIEW_ACTIONS)[keyof typeof EARN_INPUT_VIEW_ACTIONS];

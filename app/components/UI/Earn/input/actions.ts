/** Which of the two screens a picked token opens. */
export const EARN_INPUT_VIEW_ACTIONS = { DEPOSIT: 'DEPOSIT', WITHDRAW: 'WITHDRAW' } as const;
export type EarnInputViewAction = (typeof EARN_INPUT_VIEW_ACTIONS)[keyof typeof EARN_INPUT_VIEW_ACTIONS];

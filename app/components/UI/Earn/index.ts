export { selectIsStakeableToken } from './earnTokens/isStakeableToken';
export type * from './earnTokens/types';
export { useEarnToken, useEarnTokens } from './earnTokens/useEarnTokens';

import type { RootState } from '~/store/types';

export const selectIsPasskeyEnrolled = (state: RootState): boolean =>
  Boolean(state.engine?.backgroundState.PasskeyController?.passkeyRecord);

import { type KeyringEntry, KeyringTypes } from '@nembra/keyring-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';

const NO_KEYRINGS: KeyringEntry[] = [];

export const selectKeyrings = (state: RootState) =>
  state.engine.backgroundState.KeyringController?.keyrings ?? NO_KEYRINGS;

export const selectIsUnlocked = (state: RootState) =>
  state.engine.backgroundState.KeyringController?.isUnlocked ?? false;

/** The keyrings of recovery phrases, the primary one first. */
export const selectHDKeyrings = createSelector(selectKeyrings, (keyrings) =>
  keyrings.filter(({ type }) => type === KeyringTypes.hd),
);

export const selectPrimaryHDKeyring = (state: RootState): KeyringEntry | undefined => selectHDKeyrings(state)[0];

/*
 * Gives access to signature requests by id, falling back to one shared empty record so that the
 * result keeps its identity between calls.
 */
import type { SignatureRequest } from '@nembra/signature-controller';
import type { RootState } from '~/store/types';

const NO_REQUESTS: Record<string, SignatureRequest> = {};

export const selectSignatureRequests = (state: RootState) =>
  state.engine.backgroundState.SignatureController?.signatureRequests ?? NO_REQUESTS;

export const selectSignatureRequestById = (state: RootState, id: string | undefined) =>
  id === undefined ? undefined : selectSignatureRequests(state)[id];

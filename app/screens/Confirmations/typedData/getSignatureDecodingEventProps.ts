/*
 * Turns a signature decoding into analytics properties, none when disabled or without data; in the
 * response, loading outranks an error's type, which outranks whether there were changes.
 */
import type { DecodingData } from '@nembra/signature-controller';

export function getSignatureDecodingEventProps(
  data: DecodingData | undefined,
  isLoading: boolean | undefined,
  isEnabled = false,
) {
  if (!isEnabled || !data) return {};
  const { stateChanges = [], error } = data;
  const result = error?.type ?? (stateChanges.length > 0 ? 'CHANGE' : 'NO_CHANGE');
  return {
    decoding_change_types: stateChanges.map(({ changeType }) => changeType),
    decoding_description: error?.message ?? null,
    decoding_response: isLoading ? 'decoding_in_progress' : result,
  };
}

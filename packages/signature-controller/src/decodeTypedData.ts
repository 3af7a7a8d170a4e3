import { fetchJson } from '@nembra/controller-host';
import { AddressSchema, AmountSchema, type Hex, toErrorMessage } from '@nembra/primitives';
import * as v from 'valibot';
import { type DecodingData, DecodingDataChangeType, type TypedData } from './types';

const TIMEOUT_MS = 10_000;
const MOST_CHANGES = 100;

const StateChangeSchema = v.object({
  changeType: v.enum(DecodingDataChangeType),
  assetType: v.picklist(['ERC20', 'ERC721', 'ERC1155', 'NONE']),
  amount: AmountSchema,
  contractAddress: v.optional(AddressSchema),
  tokenID: v.optional(AmountSchema),
  address: v.optional(AddressSchema),
});

// One invalid entry makes the response invalid: the other entries alone would look like the complete effect.
const AnswerSchema = v.union([
  v.object({ error: v.object({ type: v.string(), message: v.string() }) }),
  v.object({ stateChanges: v.pipe(v.array(StateChangeSchema), v.maxLength(MOST_CHANGES)) }),
]);

/** Asks the service for the effects of the data. A failure is returned as an error, and never as "no effects". */
export async function decodeTypedData(
  url: string,
  { chainId, messageParams }: { chainId: Hex; messageParams: { data: TypedData } },
  signal: AbortSignal,
): Promise<DecodingData> {
  try {
    const answer = await fetchJson(`${url}/signature/${chainId}`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(messageParams.data),
      timeoutMs: TIMEOUT_MS,
      signal,
    });
    return v.parse(AnswerSchema, answer);
  } catch (error) {
    return { error: { type: 'DECODING_FAILED', message: toErrorMessage(error) } };
  }
}

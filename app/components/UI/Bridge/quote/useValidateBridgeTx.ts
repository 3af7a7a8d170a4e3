/*
 * Posts a Solana trade to the security service and checks the shape of the answer before handing
 * it on. The hook supplies the account from the store, the caller the quote and an abort signal.
 * An answer that does not fit the schema makes `v.parse` throw, so callers must handle a
 * rejection.
 */
import type { BridgeQuote } from '@nembra/bridge-controller';
import { fetchAndRead } from '@nembra/controller-host';
import { base58, base64 } from '@scure/base';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import * as v from 'valibot';
import { buildSettings } from '~/platform/build-settings';
import { selectSourceWalletAddress } from '~/selectors/bridge';

/**
 * Null and a missing text pass, but one of more than 500 characters fails the whole answer instead
 * of being cut.
 */
const TextSchema = v.nullish(v.pipe(v.string(), v.maxLength(500)));
const ScanResponseSchema = v.looseObject({
  status: v.string(),
  result: v.nullish(v.looseObject({ validation: v.nullish(v.looseObject({ reason: TextSchema })) })),
  error: TextSchema,
  error_details: v.nullish(v.looseObject({ message: TextSchema })),
});
export type ScanResponse = v.InferOutput<typeof ScanResponseSchema>;

type Scan = { quoteResponse: Pick<BridgeQuote, 'trade'>; signal: AbortSignal };

/** Returns a function that has the security service simulate a Solana trade. It changes with the account. */
export function useValidateBridgeTx() {
  const address = useSelector(selectSourceWalletAddress);
  // The function must stay the same while the address does, because `useValidatedQuote` compares
  // it to decide whether to scan again.
  return useMemo(
    () => ({
      async validateBridgeTx({ quoteResponse, signal }: Scan): Promise<ScanResponse> {
        // The address is re-encoded from base58 to base64. If it is undefined, `JSON.stringify`
        // leaves the field out.
        const body = JSON.stringify({
          method: 'signAndSendTransaction',
          encoding: 'base64',
          account_address: address && base64.encode(base58.decode(address)),
          chain: 'mainnet',
          transactions: [quoteResponse.trade],
          options: ['simulation', 'validation'],
          metadata: { url: null },
        });
        const headers = { 'Content-Type': 'application/json', accept: 'application/json' };
        const request = { method: 'POST', headers, body, signal };
        const url = `${buildSettings.securityAlertsUrl}/solana/message/scan`;
        return fetchAndRead(url, request, async (response) => v.parse(ScanResponseSchema, await response.json()));
      },
    }),
    [address],
  );
}

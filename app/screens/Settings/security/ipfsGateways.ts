import { fetchAndRead } from '@nembra/controller-host';
import { IPFS_GATEWAYS } from '~/constants/network';

export type IpfsGateway = (typeof IPFS_GATEWAYS)[number];

const HASH_TO_TEST = 'Qmaisz6NMhDB51cCvNWa1GMS7LU1pAxdF4Ld6Ft9kZEP2a';
const HASH_STRING = 'Hello from IPFS Gateway Checker';
const PROBE_TIMEOUT_MS = 1200;

/** The gateways that return a known file in time, in their listed order. Never rejects. */
export async function findAvailableGateways({ isBrowser }: { isBrowser: boolean }): Promise<IpfsGateway[]> {
  // A browser forbids this header, or sends a preflight request for it.
  const headers = isBrowser ? undefined : { 'User-Agent': 'Lumarin Browser' };
  const texts = await Promise.all(
    IPFS_GATEWAYS.map(({ value }) =>
      fetchAndRead(
        `${value}${HASH_TO_TEST}#x-ipfs-companion-no-redirect`,
        { headers, timeoutMs: PROBE_TIMEOUT_MS },
        (response) => response.text(),
      ).catch(() => ''),
    ),
  );
  return IPFS_GATEWAYS.filter((_, index) => texts[index]?.trim() === HASH_STRING);
}

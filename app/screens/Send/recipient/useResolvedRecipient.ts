import { isEthAddress, toChecksumAddress } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { strings } from '~/locales/i18n';
import type { SendRecipient } from '../review/findRecipientAlerts';
import type { RecipientQuestion } from '../tables';
import { describeInvalidRecipient } from './describeInvalidRecipient';
import { isRecipientName, lookUpRecipient } from './lookUpRecipient';

export type ResolvedRecipient = {
  recipient?: SendRecipient;
  error?: string;
  isResolving?: boolean;
  /** Present only if another attempt may succeed. */
  retry?(): void;
};

/** Resolves the current text to a recipient. The result of an earlier text is never returned for a later one. */
export function useResolvedRecipient(text: string, chainId: RecipientQuestion['chainId']): ResolvedRecipient {
  const question = { name: text, chainId };
  const isName = isRecipientName(question);
  const { data, isFetching, isPending, isError, refetch } = useQuery({
    queryKey: ['recipientName', question],
    queryFn: async () => (await lookUpRecipient(question)) ?? null,
    enabled: isName,
    // Results are never cached, not even while the screen is open: a name may resolve to another address tomorrow.
    gcTime: 0,
    staleTime: 0,
    refetchOnWindowFocus: true,
    retry: false,
    networkMode: 'always',
  });

  if (!text) return {};
  if (isEthAddress(text)) return { recipient: { address: toChecksumAddress(text) } };
  if (!isName) return { error: describeInvalidRecipient(text) };
  if (isPending || isFetching) return { isResolving: true };
  if (isError) return { error: strings('address_book.name_lookup_failed'), retry: () => void refetch() };
  return data ? { recipient: { ...data, name: text } } : { error: strings('address_book.unknown_name') };
}

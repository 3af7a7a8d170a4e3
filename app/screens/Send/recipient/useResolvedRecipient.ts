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
  /** Where asking again may help. */
  retry?(): void;
};

/** Whom this very text stands for. What was found for an earlier text is never given for a later one. */
export function useResolvedRecipient(text: string, chainId: RecipientQuestion['chainId']): ResolvedRecipient {
  const question = { name: text, chainId };
  const isName = isRecipientName(question);
  const { data, isFetching, isPending, isError, refetch } = useQuery({
    queryKey: ['recipientName', question],
    queryFn: async () => (await lookUpRecipient(question)) ?? null,
    enabled: isName,
    // No answer is kept, not even by a screen that stays open: a name may stand for somebody else tomorrow.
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

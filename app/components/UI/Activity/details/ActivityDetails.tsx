import type { ActivityItem } from '@nembra/activity-formatting';
import { Skeleton, Text, TextColor } from '@nembra/design-system';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { RootState } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import type { ActivityDetailsParams } from '../navigation';
import { getPreloadedActivityItem } from '../source/preloadedItems';
import { findOwnItem, useActivitySources } from '../source/useActivitySources';
import { useProvenSale } from '../source/useProvenSale';
import { ActivityDetailsBlockExplorerButton } from './ActivityDetailsBlockExplorerButton';
import { ActivityDetailsTemplateFrame } from './ActivityDetailsTemplateFrame';
import { getDetailsTemplate } from './templates';

/** The details of one activity item. It follows its transaction through speed-ups and cancellations. */
export function ActivityDetails() {
  return <Details {...useParams<ActivityDetailsParams>()} />;
}

/** The details of a swap or a bridge, opened with its record. */
export function BridgeTransactionDetails() {
  const { evmTxMeta, multiChainTx } = useParams<{ evmTxMeta?: TransactionName; multiChainTx?: TransactionName }>();
  const { id, hash } = evmTxMeta ?? multiChainTx ?? {};
  return <Details txIdentifier={id ?? hash ?? ''} />;
}

/** The details of a transaction, opened with the wallet's internal id. */
export function TransactionDetails() {
  return <Details txIdentifier={useParams<{ transactionId?: string }>().transactionId ?? ''} />;
}

type TransactionName = { id?: string; hash?: string };

function Details({ chainId, txIdentifier, preloadKey }: ActivityDetailsParams) {
  // Items from other services have their own details.
  const { reader, sources, isLoading } = useActivitySources({ isOfTokens: true });
  const live = useMemo(() => reader.find(sources, txIdentifier), [reader, sources, txIdentifier]);
  // A site can ask an account that is not selected. The toast about its transaction also leads here.
  const ofOtherAccount = useSelector((state: RootState) => findOwnItem(state, txIdentifier));
  const item = live ?? ofOtherAccount ?? getPreloadedActivityItem(preloadKey);

  if (item) return <ItemDetails item={item} />;
  const hash = /^0x[\da-f]{64}$/i.test(txIdentifier) ? txIdentifier : undefined;
  return (
    <ActivityDetailsTemplateFrame
      title={strings('transaction_details.title.default')}
      hero={
        isLoading ? (
          <Skeleton height={56} width={220} />
        ) : (
          <Text color={TextColor.TextAlternative}>{strings('activity_details.not_found')}</Text>
        )
      }
      footer={chainId ? <ActivityDetailsBlockExplorerButton chainId={chainId} hash={hash} /> : null}
    />
  );
}

function ItemDetails({ item: reported }: { item: ActivityItem }) {
  const item = useProvenSale(reported);
  const Template = getDetailsTemplate(item);
  return <Template item={item} />;
}

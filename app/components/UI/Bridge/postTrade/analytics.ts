import { EVENT_NAME } from '~/core/Analytics';
import { PostTradeStatus } from '~/selectors/tradeStatus';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { getDecimalChainId } from '~/util/networks';
import type { PostTradeParams } from './types';

const STATUS_NAMES = {
  [PostTradeStatus.Success]: 'complete',
  [PostTradeStatus.Failed]: 'failed',
  [PostTradeStatus.InProgress]: 'in_progress',
} as const;

export const getAnalyticsStatus = (status: PostTradeStatus) => STATUS_NAMES[status];

export function getPostTradeSharedAnalyticsProperties({
  sourceToken,
  destToken,
}: Pick<PostTradeParams, 'sourceToken' | 'destToken'>) {
  const isCrossChain = sourceToken && destToken && sourceToken.chainId !== destToken.chainId;
  return {
    swap_type: isCrossChain ? 'crosschain' : 'single_chain',
    chain_id_source: getDecimalChainId(sourceToken?.chainId),
    chain_id_destination: getDecimalChainId(destToken?.chainId),
    token_symbol_source: sourceToken?.symbol,
    token_symbol_destination: destToken?.symbol,
    token_address_source: sourceToken?.address,
    token_address_destination: destToken?.address,
  };
}

export function trackPostTradeAction(
  action: string,
  status: PostTradeStatus,
  params: PostTradeParams,
  details: Record<string, string | boolean> = {},
): void {
  const shared = getPostTradeSharedAnalyticsProperties(params);
  const properties = { action, status: getAnalyticsStatus(status), ...shared, ...details };
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder({ category: EVENT_NAME.POST_TRADE_ACTION })
      .addProperties(properties)
      .build(),
  );
}

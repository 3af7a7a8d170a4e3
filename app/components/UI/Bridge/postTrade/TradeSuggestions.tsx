import type { BridgeToken } from '@nembra/bridge-controller';
import { Text, TextVariant, useTailwind } from '@nembra/design-system';
import { ScrollView, View } from 'react-native';
import { useDispatch } from 'react-redux';
import {
  setDestAmount,
  setDestToken,
  setIsDestTokenManuallySet,
  setSelectedQuoteRequestId,
  setSourceAmount,
  setSourceToken,
} from '~/actions/bridge';
import { TimeOption, TokenMoverPill, useTrendingTokens } from '~/components/UI/Trending';
import type { TrendingRowAsset } from '~/components/UI/Watchlist';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { TokenDetailsSource } from '~/util/assets';
import { getDefaultDestToken, getNativeSourceToken, isSameBridgeToken } from '~/util/swaps';
import { toDiscoveredToken } from '../discovery/useBuyFromDiscovery';
import { getPostTradeSuggestionPillTestId, PostTradeBottomSheetTestIds as IDs } from '../testIds';
import type { PostTradeParams } from './types';

const MOST = 8;

type Props = {
  trade: PostTradeParams;
  /** Called before the swap screen is filled in. */
  onChoose: (token: BridgeToken) => void;
  onClose: () => void;
};

export function TradeSuggestions({ trade, onChoose, onClose }: Props) {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const { data: trending } = useTrendingTokens({ limit: MOST });
  // The buttons do not name the network, so a token that exists on several is listed once.
  const data = trending.filter(({ symbol }, index) => trending.findIndex((other) => other.symbol === symbol) === index);
  if (data.length === 0) return null;

  const choose = (suggestion: TrendingRowAsset) => {
    const picked = toDiscoveredToken(suggestion);
    if (!picked) return;
    onChoose(picked);
    const source = chooseSource(picked, trade);
    if (source) dispatch(setSourceToken(source));
    dispatch(setDestToken(picked));
    dispatch(setIsDestTokenManuallySet(true));
    dispatch(setSourceAmount(undefined));
    dispatch(setDestAmount(undefined));
    dispatch(setSelectedQuoteRequestId(undefined));
    EngineHolder.context.BridgeController.resetState();
    onClose();
  };
  return (
    <View style={tw('gap-2 pb-2 pt-4')} testID={IDs.SUGGESTIONS_SECTION}>
      <Text variant={TextVariant.HeadingSm} accessibilityRole="header">
        {strings('bridge.post_trade_modal.suggestions')}
      </Text>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={tw('-mx-6')}
        contentContainerStyle={tw('gap-2 px-6 py-1')}
        testID={IDs.SUGGESTIONS_LIST}
      >
        {data.map((token, index) => (
          <TokenMoverPill
            key={token.assetId}
            token={token}
            index={index}
            timeOption={TimeOption.TwentyFourHours}
            source={TokenDetailsSource.Swap}
            onPress={() => choose(token)}
            testID={getPostTradeSuggestionPillTestId(token.assetId)}
          />
        ))}
      </ScrollView>
    </View>
  );
}

/** Chooses the token that pays for the suggested one: the previous source token, unless they are the same. */
function chooseSource(
  picked: BridgeToken,
  { sourceToken, destToken }: Pick<PostTradeParams, 'sourceToken' | 'destToken'>,
): BridgeToken | undefined {
  if (!isSameBridgeToken(picked, sourceToken)) return sourceToken;
  const coin = getNativeSourceToken(picked.chainId);
  if (!isSameBridgeToken(picked, coin)) return coin;
  const others = [getDefaultDestToken(picked.chainId), destToken];
  return others.find((token) => token && !isSameBridgeToken(token, picked)) ?? sourceToken;
}

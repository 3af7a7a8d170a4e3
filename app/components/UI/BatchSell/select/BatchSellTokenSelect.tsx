import type { BridgeToken } from '@nembra/bridge-controller';
import {
  AvatarNetwork,
  Box,
  Button,
  ButtonIcon,
  ButtonSize,
  Content,
  FilterButton,
  Icon,
  IconColor,
  maskOf,
  Screen,
  SelectableRow,
  SensitiveTextLength,
  TabEmptyState,
  Tag,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { formatChainIdToCaip, formatTokenQuantity } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSelector } from 'react-redux';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { formatTokenPrice } from '~/components/UI/TokenDetails';
import { TokenAvatar } from '~/components/UI/Tokens';
import { useTokenPricePercentageChange } from '~/hooks/useTokenPricePercentageChange';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectIsTokenUnverified } from '~/selectors/assets/vouchedAssets';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { formatSignedPercent, getSignedPercentColor } from '~/util/assets';
import { getNetworkImageSource } from '~/util/networks';
import { useTrackBatchSellTokenPageViewed } from '../analytics';
import { BatchSellTokenSelectSelectorsIDs as IDs } from '../testIds';
import {
  BATCH_SELL_DESTINATION_TOKENS,
  buildBatchSellEligibleChains,
  getBatchSellDestinationToken,
  keyOf,
  MAX_BATCH_SELL_SOURCE_TOKENS,
  type SortOrder,
  sortBatchSellTokens,
} from './tokens';
import { useContinueBatchSell } from './useContinueBatchSell';
import { useSellableTokens } from './useSellableTokens';

/** Lets the user select tokens of one network to sell together. */
export function BatchSellTokenSelect() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const tokens = useSellableTokens();
  const chains = buildBatchSellEligibleChains(tokens);
  const [chosenChainId, setChainId] = useState<string>();
  const [selected, setSelected] = useState<string[]>([]);
  const [order, setOrder] = useState<SortOrder>('desc');
  const continueWith = useContinueBatchSell();
  useTrackBatchSellTokenPageViewed(chains);

  const chainId = chains.find((chain) => chain.chainId === chosenChainId)?.chainId ?? chains[0]?.chainId;
  const ofChain = tokens.filter((token) => formatChainIdToCaip(token.chainId) === chainId);
  const shown = sortBatchSellTokens(ofChain, order);
  const chosen = shown.filter((token) => selected.includes(keyOf(token)));
  const destination = chainId && getBatchSellDestinationToken(chainId, BATCH_SELL_DESTINATION_TOKENS);
  const isTooMany = chosen.length > MAX_BATCH_SELL_SOURCE_TOKENS;

  const chooseChain = (next: string) => {
    setChainId(next);
    // A sale cannot include tokens of two networks.
    setSelected([]);
  };
  const toggle = (token: BridgeToken) => {
    const key = keyOf(token);
    setChainId(formatChainIdToCaip(token.chainId));
    setSelected(selected.includes(key) ? selected.filter((one) => one !== key) : [...selected, key]);
  };
  const label =
    chosen.length === 0
      ? strings('batch_sell.next_none')
      : isTooMany
        ? strings('batch_sell.next_too_many', { count: MAX_BATCH_SELL_SOURCE_TOKENS })
        : strings('batch_sell.next', { count: chosen.length });

  const header = (
    <Box twClassName="gap-4 px-6 pb-2">
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header">
        {strings('batch_sell.choose')}
      </Text>
      <Text color={TextColor.TextAlternative}>
        {destination
          ? strings('batch_sell.choose_hint', { count: MAX_BATCH_SELL_SOURCE_TOKENS, symbol: destination.symbol })
          : strings('batch_sell.choose_hint_any', { count: MAX_BATCH_SELL_SOURCE_TOKENS })}
      </Text>
      {chains.length > 1 ? (
        <ScrollView horizontal showsHorizontalScrollIndicator={false} style={tw('-mx-6')}>
          <View role="group" aria-label={strings('batch_sell.networks')} style={tw('flex-row gap-2 px-6')}>
            {chains.map((chain) => (
              <FilterButton
                key={chain.chainId}
                isSelected={chain.chainId === chainId}
                startAccessory={
                  <AvatarNetwork name="" src={getNetworkImageSource({ chainId: chain.chainId })} size="xs" />
                }
                onPress={() => chooseChain(chain.chainId)}
                testID={`${IDs.NETWORK_PILL}-${chain.chainId}`}
              >
                {chain.name}
              </FilterButton>
            ))}
          </View>
        </ScrollView>
      ) : null}
    </Box>
  );

  return (
    <Screen
      title={strings('batch_sell.title')}
      onBack={goBack}
      isScrollable={false}
      hasGutter={false}
      headerEndAccessory={
        shown.length > 1 ? (
          <ButtonIcon
            iconName="SwapVertical"
            accessibilityLabel={strings(`batch_sell.sort_${order}`)}
            onPress={() => setOrder(order === 'desc' ? 'asc' : 'desc')}
            testID={IDs.BALANCE_SORT_BUTTON}
          />
        ) : undefined
      }
      footer={
        tokens.length > 0 ? (
          <Button
            size={ButtonSize.Lg}
            isFullWidth
            isDisabled={chosen.length === 0 || isTooMany}
            onPress={() => continueWith(chosen)}
            testID={IDs.NEXT_BUTTON}
          >
            {label}
          </Button>
        ) : null
      }
    >
      <RecycledList
        testID={IDs.TOKEN_LIST}
        data={shown}
        extraData={selected}
        keyExtractor={keyOf}
        ListHeaderComponent={header}
        ListEmptyComponent={
          <TabEmptyState
            testID={IDs.EMPTY_STATE}
            twClassName="self-center p-6"
            description={strings('batch_sell.nothing')}
          >
            <Button
              variant="secondary"
              onPress={() => navigate(RouteNames.BRIDGE.ROOT, { screen: RouteNames.BRIDGE.BRIDGE_VIEW })}
              testID={IDs.EXPLORE_TOKENS_BUTTON}
            >
              {strings('batch_sell.explore')}
            </Button>
          </TabEmptyState>
        }
        renderItem={({ item }) => (
          <TokenRow token={item} isSelected={selected.includes(keyOf(item))} onPress={() => toggle(item)} />
        )}
      />
    </Screen>
  );
}

function TokenRow({ token, isSelected, onPress }: { token: BridgeToken; isSelected: boolean; onPress(): void }) {
  const tw = useTailwind();
  const currency = useSelector(selectCurrentCurrency);
  const change = useTokenPricePercentageChange({ ...token, caipAssetId: token.assetId });
  const { address, balanceFiat, balance, chainId, currencyExchangeRate, image, name, symbol } = token;
  const isUnverified = useSelector((state: RootState) => selectIsTokenUnverified(state, { address, chainId }));
  const doubt = isUnverified ? strings('token.unverified') : undefined;
  const isHidden = useSelector(selectPrivacyMode);
  const held = `${formatTokenQuantity(balance ?? 0, locale)} ${symbol}`;
  const price = currencyExchangeRate ? formatTokenPrice(currencyExchangeRate, currency) : undefined;
  return (
    <SelectableRow
      accessibilityRole="checkbox"
      aria-checked={isSelected}
      accessibilityLabel={[symbol, doubt, !isHidden && (balanceFiat ?? balance)].filter(Boolean).join(', ')}
      isSelected={isSelected}
      onPress={onPress}
      testID={`${IDs.TOKEN_ROW}-${symbol}`}
      style={tw('mx-6')}
    >
      <Content
        avatar={<TokenAvatar address={address} chainId={chainId} name={name ?? symbol} image={image} />}
        title={name ?? symbol}
        titleEndAccessory={
          doubt && (
            <Tag severity="warning" twClassName="self-center">
              {doubt}
            </Tag>
          )
        }
        description={price}
        descriptionEndAccessory={
          change === undefined ? undefined : (
            <Text variant={TextVariant.BodySm} color={getSignedPercentColor(change)}>
              {formatSignedPercent(change, locale)}
            </Text>
          )
        }
        value={isHidden ? maskOf(SensitiveTextLength.Short) : held}
        subvalue={isHidden ? undefined : balanceFiat}
        endAccessory={isSelected ? <Icon name="Check" color={IconColor.PrimaryDefault} /> : undefined}
      />
    </SelectableRow>
  );
}

/*
 * Lists the tokens that can stand on the other side of the trade and passes the pressed one to
 * chooseOtherToken. The context supplies the tokens and their order; the screen only limits how
 * many are drawn and extends that limit on request. Each row looks up its own network name and
 * verification state from the store.
 */
import type { BridgeToken } from '@nembra/bridge-controller';
import { Button, ListItem, Tag, Text, TextColor, useTailwind } from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TokenAvatar } from '~/components/UI/Tokens';
import { useMask } from '~/hooks/useMask';
import { locale, strings } from '~/locales/i18n';
import { selectIsTokenUnverified } from '~/selectors/assets/vouchedAssets';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';
import { useQuickBuyContext } from '../QuickBuyContext';
import { QuickBuySelectorsIDs as IDs } from '../testIds';
import { getTokenKey, isBridgeTokenNative } from '../tokens/identity';
import { QuickBuySubScreenHeader } from './pieces';

/** The most rows drawn at once, the most valuable first: an account can receive a thousand scam tokens. */
const ROWS_AT_ONCE = 50;

/** Selects the token to pay with or, for a sale, the token to receive. */
export function QuickBuyTokenSelectScreen() {
  const tw = useTailwind();
  const { tradeMode, otherToken, otherTokens, chooseOtherToken, goBack, onClose } = useQuickBuyContext();
  // Grows by one step per press. With 120 tokens the list shows 50, then 100, then all 120, and
  // the button disappears because 120 is not more than 150. The slice does not sort, so the order
  // of otherTokens decides which rows come first.
  const [rowCount, setRowCount] = useState(ROWS_AT_ONCE);
  return (
    <View style={tw('gap-2')}>
      <QuickBuySubScreenHeader
        title={strings(tradeMode === 'sell' ? 'quick_buy.receive' : 'quick_buy.pay_with')}
        onBack={goBack}
        onClose={onClose}
      />
      {otherTokens.length === 0 ? (
        <Text color={TextColor.TextAlternative}>{strings('quick_buy.nothing_to_pay_with')}</Text>
      ) : null}
      <View role="radiogroup">
        {otherTokens.slice(0, rowCount).map((token) => (
          <TokenRow
            key={getTokenKey(token)}
            token={token}
            isSelected={otherToken !== undefined && getTokenKey(token) === getTokenKey(otherToken)}
            onPress={() => chooseOtherToken(token)}
          />
        ))}
      </View>
      {otherTokens.length > rowCount ? (
        <Button isFullWidth variant="secondary" onPress={() => setRowCount(rowCount + ROWS_AT_ONCE)}>
          {strings('quick_buy.show_more')}
        </Button>
      ) : null}
    </View>
  );
}

/**
 * Draws one token with its network, balance and fiat worth. Both balance figures go through mask.
 */
function TokenRow({ token, isSelected, onPress }: { token: BridgeToken; isSelected: boolean; onPress(): void }) {
  // The symbol stands in for a missing name, in the title and for the avatar.
  const { address, chainId, image, symbol, name = symbol, balance, balanceFiat } = token;
  const network = useSelector((state: RootState) => selectNetworkConfigurationByChainId(state, chainId)?.name);
  const isCoin = isBridgeTokenNative(token);
  // A chain's native coin is never tagged as unverified, so the lookup is skipped for it.
  const isUnverified = useSelector(
    (state: RootState) => !isCoin && selectIsTokenUnverified(state, { address, chainId }),
  );
  const mask = useMask();
  // Stays empty without a balance. The description then adds the symbol, as in "ABC · Network",
  // because the value that would have shown it is absent.
  const held = balance && mask(`${formatTokenQuantity(balance, locale)} ${symbol}`);
  return (
    <ListItem
      avatar={<TokenAvatar address={address} chainId={chainId} name={name} image={image} />}
      title={name}
      titleEndAccessory={
        isUnverified ? (
          <Tag severity="warning" twClassName="self-center">
            {strings('token.unverified')}
          </Tag>
        ) : undefined
      }
      description={held ? network : [symbol, network].filter(Boolean).join(' · ')}
      value={held}
      subvalue={balanceFiat && mask(balanceFiat)}
      isSelected={isSelected}
      onPress={onPress}
      testID={IDs.token(symbol)}
    />
  );
}

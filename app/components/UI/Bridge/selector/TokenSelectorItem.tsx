/*
 * Renders one token row, with name and tags on one side and the user's balance on the other, plus
 * a separate info button. The row joins the token it is given with two values from the store:
 * privacy mode, and whether the token is unverified. These decide which amounts are shown, whether
 * the symbol stands beside the balance or in the description, and whether a warning appears.
 */
import type { BridgeToken } from '@nembra/bridge-controller';
import { ButtonIcon, IconColor, ListItem, Tag, useTailwind } from '@nembra/design-system';
import { formatTokenQuantity, isNativeAddress } from '@nembra/primitives';
import { memo, type ReactNode } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { StockBadge, TokenAvatar } from '~/components/UI/Tokens';
import { locale, strings } from '~/locales/i18n';
import { selectIsTokenUnverified } from '~/selectors/assets/vouchedAssets';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import { BridgeTokenSelectorSelectorsIDs as IDs } from '../testIds';
import { SwapsTokenSecurityBadge } from './SwapsTokenSecurityBadge';

export type BalanceLayout = { removeTickerFromTokenBalance: boolean };

type TokenSelectorItemProps = {
  token: BridgeToken;
  networkName: string;
  isSelected: boolean;
  onPress(token: BridgeToken): void;
  /**
   * Decides whether the symbol is left out of the balance; an unverified token loses it there in
   * either variant.
   */
  balanceLayoutConfigOverride: BalanceLayout;
  /** Shown after the user has pasted an address, to confirm the match. */
  addressText?: string;
  /** Whether the swap service itself offers the token. */
  isListed: boolean;
  isNoFeeAsset?: boolean;
  showStockBadge?: boolean;
  /** The info button. */
  children?: ReactNode;
};

/** Keeps room for the warning and the symbol, because a scam token can have a balance of any length. */
const BESIDE_WARNING = { style: { maxWidth: 96 } };

/**
 * `memo` compares props shallowly, so a caller that passes a new `onPress` or new `children` still
 * renders the row again.
 */
export const TokenSelectorItem = memo(function TokenSelectorItem({
  token,
  networkName,
  isSelected,
  onPress,
  balanceLayoutConfigOverride: layout,
  addressText,
  isListed,
  isNoFeeAsset,
  showStockBadge,
  children,
}: TokenSelectorItemProps) {
  const tw = useTailwind();
  const isPrivate = useSelector(selectPrivacyMode);
  // The symbol replaces a name that is undefined, but not one that is an empty string.
  const { address, chainId, symbol, name = symbol, balance, balanceFiat } = token;
  const isUnknown = useSelector((state: RootState) =>
    selectIsTokenUnverified(state, { address, chainId, isNative: isNativeAddress(address) }),
  );
  // Being offered by the swap service is enough to avoid the warning, even if the store's selector
  // reports the token as unverified.
  const isUnverified = isUnknown && !isListed;
  // Stays undefined in privacy mode and without a balance, and the lines below build on that.
  const amount = balance && !isPrivate ? formatTokenQuantity(balance, locale) : undefined;
  // The symbol is shown beside the amount or in the description. A balance of 2.5 ABC reads "2.5
  // ABC" above the plain network name; without the ticker it reads "2.5", and the description
  // becomes "ABC · " and the network. `addressText` replaces either description.
  const hasTicker = amount !== undefined && !layout.removeTickerFromTokenBalance && !isUnverified;
  const held = hasTicker ? `${amount} ${symbol}` : amount;
  // Takes the main value's place when there is no amount, and otherwise goes below it. Privacy
  // mode hides both.
  const worth = isPrivate ? undefined : balanceFiat;
  // The unverified tag has to come first, because the warning colour is given to `tags[0]`.
  const tags = [isUnverified && strings('token.unverified'), isNoFeeAsset && strings('bridge.no_fee')].filter(
    (tag): tag is string => Boolean(tag),
  );

  return (
    <View style={tw('flex-row items-center')}>
      <View style={tw('shrink grow pr-4')}>
        <ListItem
          testID={IDs.token(symbol, token.chainId)}
          isSelected={isSelected}
          onPress={() => onPress(token)}
          accessibilityLabel={[name, ...tags, networkName, held].filter(Boolean).join(', ')}
          avatar={<TokenAvatar address={token.address} chainId={token.chainId} name={name} image={token.image} />}
          title={name}
          titleEndAccessory={
            <View style={tw('flex-row items-center gap-1 self-center')}>
              <SwapsTokenSecurityBadge caipAssetId={isNativeAddress(address) ? undefined : token.assetId} />
              {tags.map((tag) => (
                <Tag key={tag} severity={tag === tags[0] && isUnverified ? 'warning' : 'neutral'}>
                  {tag}
                </Tag>
              ))}
              {showStockBadge ? <StockBadge token={token} /> : null}
            </View>
          }
          description={addressText ?? (hasTicker ? networkName : `${symbol} · ${networkName}`)}
          value={held ?? worth}
          valueProps={isUnverified ? BESIDE_WARNING : undefined}
          subvalue={held ? worth : undefined}
        />
      </View>
      {children}
    </View>
  );
});

/**
 * Meant to be passed as the row's `children`, which are laid out beside the `ListItem` and not
 * inside it, so that its press is separate from choosing the token.
 */
export function TokenInfoButton({ token, onInfoPress }: { token: BridgeToken; onInfoPress(token: BridgeToken): void }) {
  return (
    <ButtonIcon
      iconName="Info"
      size="sm"
      iconProps={{ color: IconColor.IconAlternative }}
      accessibilityLabel={strings('bridge.token_info', { symbol: token.symbol })}
      onPress={() => onInfoPress(token)}
      testID={IDs.info(token.symbol, token.chainId)}
    />
  );
}

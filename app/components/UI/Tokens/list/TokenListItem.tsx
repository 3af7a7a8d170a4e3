import {
  Icon,
  IconColor,
  IconSize,
  ListItem,
  maskOf,
  SensitiveTextLength,
  Tag,
  TextColor,
} from '@nembra/design-system';
import { CHAIN_IDS, type Json } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useQueryClient } from '@tanstack/react-query';
import { memo } from 'react';
import { useSelector, useStore } from 'react-redux';
import {
  getResultTypeConfig,
  SecurityBadge,
  tokenListSecurityBadgeKeys,
  useTokenListSecurityBadgeQuery,
} from '~/components/UI/TokenSecurity';
import { locale, strings } from '~/locales/i18n';
import { useTexts } from '~/locales/useTexts';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectTokenListSecurityBadgesEnabled } from '~/selectors/featureFlagController/tokenDetails';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import type { RootState } from '~/store/types';
import {
  type AssetKey,
  assetToToken,
  formatSignedPercent,
  getSignedPercentColor,
  isAssetSupportActivation,
  TokenDetailsSource,
} from '~/util/assets';
import { isDeepEqual } from '~/util/isDeepEqual';
import { openTable } from '~/util/tables';
import { TraceName, trace } from '~/util/trace';
import { TOKEN_LIST_LINKS } from '../links';
import { TokenAvatar } from '../pictures/TokenAvatar';
import { BALANCE_TEST_ID, getAssetTestId, SECONDARY_BALANCE_TEST_ID, TOKEN_AMOUNT_BALANCE_TEST_ID } from '../testIds';
import { askToHideToken } from '../util/askToHideToken';
import { selectTokenRow } from './selectTokenRow';

const marks = openTable('tokenList', 'marks');

const MASK = maskOf(SensitiveTextLength.Short);

/** One asset of the selected account: its balance, its value and the day's price change. */
export const TokenListItem = memo(function TokenListItem({
  source = TokenDetailsSource.MobileTokenList,
  ...key
}: AssetKey & { source?: TokenDetailsSource }) {
  useTexts();
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const row = useSelector((state: RootState) => selectTokenRow(state, key), isDeepEqual);
  const isHidden = useSelector(selectPrivacyMode);
  const hasBadges = useSelector(selectTokenListSecurityBadgesEnabled);
  const queryClient = useQueryClient();
  // A native coin needs no security rating.
  const judgedId = hasBadges && row && !row.asset.isNative ? row.assetId : undefined;
  const verdict = useTokenListSecurityBadgeQuery(judgedId).data?.resultType;
  if (!row) return null;

  const { asset, assetId, networkName, hasValue, percentChange, isUnverified, isOld, isPriceOld } = row;
  const token = assetToToken(asset);
  const { name, symbol, image, isNative } = asset;
  const amount = `${isHidden ? MASK : token.balance} ${symbol}`;
  const value = !hasValue ? undefined : isHidden ? MASK : (token.balanceFiat ?? '—');
  const percent = percentChange === undefined ? undefined : formatSignedPercent(percentChange, locale);
  // The change that belongs to an old price may be from another day.
  const change = !hasValue ? undefined : isPriceOld ? strings('wallet.old_price') : percent;
  const staked = key.isStaked ? strings('wallet.staked') : undefined;
  const doubt = isUnverified ? strings('token.unverified') : undefined;
  // Ether is the native coin of many networks, so name the network: the badge alone is hard to distinguish.
  const isEtherAbroad = token.isETH && key.chainId !== CHAIN_IDS.MAINNET;
  const place = isEtherAbroad && networkName ? ` · ${networkName}` : '';
  const tag = doubt ?? staked;
  const old = isOld ? strings('wallet.old_amount') : undefined;
  const { label: verdictLabel, badge } = getResultTypeConfig(verdict);
  const spoken = [
    name,
    badge && verdictLabel,
    doubt,
    staked,
    networkName,
    ...(isHidden ? [] : [amount, hasValue && token.balanceFiat]),
    change,
    old,
  ];
  const isEmpty = asset.rawBalance === '0x0';
  // An account that holds the token has activated it.
  const mayBeInactive = isEmpty && assetId !== undefined && isAssetSupportActivation(assetId);
  // A zero balance has neither gain nor loss.
  const isSpent = isEmpty && !isHidden;
  const openToken = TOKEN_LIST_LINKS.token;
  const open = () => {
    trace({ name: TraceName.AssetDetails });
    const securityData = judgedId && queryClient.getQueryData<Json>(tokenListSecurityBadgeKeys.byAsset(judgedId));
    openToken?.(navigate, securityData ? { ...token, securityData } : token, source);
  };

  return (
    <ListItem
      testID={getAssetTestId(symbol)}
      accessibilityLabel={spoken.filter(Boolean).join(', ')}
      isInteractive={openToken !== undefined || !isNative}
      onPress={openToken && open}
      onLongPress={isNative ? undefined : () => askToHideToken(token, store.getState())}
      accessibilityHint={isNative ? undefined : strings('wallet.hide_token.hint')}
      avatar={<TokenAvatar address={key.address} chainId={key.chainId} name={name} image={image} />}
      title={name}
      titleEndAccessory={
        (tag || badge || mayBeInactive) && (
          <>
            <SecurityBadge resultType={verdict} />
            {tag ? (
              <Tag severity={doubt ? 'warning' : undefined} twClassName={doubt ? 'self-center' : 'shrink self-center'}>
                {tag}
              </Tag>
            ) : null}
            {mayBeInactive
              ? marks.lines().map(([name, Mark]) => <Mark key={name} token={{ assetId, chainId: key.chainId }} />)
              : null}
          </>
        )
      }
      description={amount + place}
      descriptionProps={{ testID: TOKEN_AMOUNT_BALANCE_TEST_ID, numberOfLines: 2 }}
      descriptionEndAccessory={isOld && <Icon name="Clock" size={IconSize.Xs} color={IconColor.IconAlternative} />}
      value={value}
      valueProps={{
        testID: BALANCE_TEST_ID,
        color:
          isOld || isPriceOld || isHidden || !asset.fiat?.balance ? TextColor.TextAlternative : TextColor.TextDefault,
      }}
      subvalue={change}
      subvalueProps={{
        testID: SECONDARY_BALANCE_TEST_ID,
        color: isOld || isPriceOld || isSpent ? TextColor.TextAlternative : getSignedPercentColor(percentChange ?? 0),
      }}
    />
  );
});

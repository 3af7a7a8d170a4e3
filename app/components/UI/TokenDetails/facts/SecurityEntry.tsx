/*
 * Renders the row that sums up a token's security result and leads to the reasons. The result
 * arrives through the page's props, and is only turned into a label, an icon and a colour here.
 * While it loads, a skeleton takes their place. The row can be pressed even then, and passes on
 * whatever data there is.
 */
import { UNREADABLE_VERDICT } from '@nembra/api-platform-client';
import {
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Skeleton,
  Text,
  TextColor,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import {
  createSecurityTrustNavDetails,
  getResultTypeConfig,
  TokenSecuritySelectorsIDs,
} from '~/components/UI/TokenSecurity';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { getTokenExplorerUrl } from '../actions/getTokenExplorerUrl';
import type { TokenPage } from '../tables';

/** The token's security rating. A press shows the reasons. Hidden when the security service may not be asked. */
export function SecurityEntry({ token, security }: TokenPage) {
  const tw = useTailwind();
  const isStacked = useIsTextEnlarged();
  const { navigate } = useNavigation<NavigationReference>();
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const explorerUrl = getTokenExplorerUrl(token, useSelector(selectEvmNetworkConfigurationsByChainId));
  const { securityData, isLoading, error } = security;
  // This return has to stay below the last hook call, since React needs the same hooks in the same
  // order on each render.
  if (!mayAsk || !token.assetId) return null;

  // Data wins over an error, so a result that is already there stays shown when an error is
  // reported too. An error without data gives the unreadable verdict; with neither, the config is
  // asked for undefined.
  const { label, icon, iconColor } = getResultTypeConfig(
    securityData?.resultType ?? (error ? UNREADABLE_VERDICT : undefined),
  );
  const { assetId, symbol, chainId, decimals } = token;
  // The nav details are spread into the arguments of navigate. Null security data becomes
  // undefined on the way.
  const open = () =>
    navigate(
      ...createSecurityTrustNavDetails({
        assetId,
        symbol,
        chainId,
        decimals,
        explorerUrl,
        securityData: securityData ?? undefined,
      }),
    );
  // The spoken text leaves the label out during loading, because the skeleton is drawn in its
  // place and the label may only describe a missing result. Enlarged text puts the rating below
  // the title, where it has the full width.
  return (
    <Touchable
      accessibilityLabel={`${strings('security_trust.title')}, ${isLoading ? '' : label}`}
      onPress={open}
      style={tw('-mt-2 mb-3 min-h-11 rounded-lg', isStacked ? 'gap-1' : 'flex-row items-center justify-between gap-4')}
      pressedStyle={tw('opacity-50')}
      testID={TokenSecuritySelectorsIDs.ENTRY}
    >
      <Text color={TextColor.TextAlternative} twClassName="shrink">
        {strings('security_trust.title')}
      </Text>
      {isLoading ? (
        <Skeleton height={24} width={110} />
      ) : (
        <View style={tw('flex-row items-center gap-2')}>
          <Icon name={icon} color={iconColor} />
          <Text fontWeight={FontWeight.Medium}>{label}</Text>
          <Icon name="ArrowRight" size={IconSize.Sm} color={IconColor.IconAlternative} />
        </View>
      )}
    </Touchable>
  );
}
